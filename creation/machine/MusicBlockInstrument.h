#pragma once

#include <string>
#include <vector>

#include "creation/machine/tune/TuneFile.h"
#include "engine/scene/Component.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

struct KelvaroInstrument {
    std::string programEnum;  // its name in General MIDI
    std::shared_ptr<engine::Picture> instrumentImage;
    int instrumentNoteShift = 60;  // the MIDI note of its C

    Machine::Voicing voicing() const;

    FIELDS(programEnum, instrumentImage, instrumentNoteShift)
};

/// The button of a channel, which also chooses what that is played on.
class MusicBlockInstrument : public engine::Component {
public:
    std::vector<KelvaroInstrument> kelvaroInstruments;
    int selectedInstrument = 0;
    int buttonChannel = 1;  // from 1
    engine::Ref<engine::Image> instrumentImage;
    engine::Ref<engine::SceneObject> chosenMark;

    const KelvaroInstrument& buttonInstrument() const { return kelvaroInstruments.at(selectedInstrument); }
    /// Where it is one of its own.
    void selectProgram(int program);
    void mark(bool isChosen);

    void changeToButtonInstrument();
    void changeToNextInstrument();

    void onCreate() override { select(selectedInstrument); }

    FIELDS(kelvaroInstruments, selectedInstrument, buttonChannel, instrumentImage, chosenMark)
    OPERATIONS(changeToButtonInstrument, changeToNextInstrument)

private:
    void select(int index);
};

}  // namespace Kelvaro
