#pragma once

#include <optional>
#include <string>

#include "engine/text/Label.h"

namespace Kelvaro {

class KelvaroRhythmBoard;

/// One box of a board. It only shows what the board tells it, and tells the board of fingers.
class KelvaroRhythmNote : public engine::Component {
public:
    struct Look {
        std::optional<engine::Color> onColour;  // none: it is off
        std::string text;
        int octave = 0;  // above or below the instrument's own
        bool hasLiveNotes = false;
        bool isUsable = true;
    };

    engine::Color defaultColour, offBeatColour;
    engine::Ref<engine::Label> noteText, boxNr;
    engine::Ref<engine::SceneObject> octUp, octDown, liveNotes;

    void place(KelvaroRhythmBoard& board, int row, int column);
    void show(const Look& look);
    void bounce();

    void onClick(engine::PointerEvent&) override;
    void onPointerEnter(engine::PointerEvent&) override;

    FIELDS(defaultColour, offBeatColour, noteText, boxNr, octUp, octDown, liveNotes)

private:
    engine::Ref<KelvaroRhythmBoard> kelvaroRhythmBoard;
    int row_ = 0, column_ = 0;
};

}  // namespace Kelvaro
