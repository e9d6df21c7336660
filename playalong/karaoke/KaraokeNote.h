#pragma once

#include "playalong/karaoke/KaraokeBar.h"
#include "playalong/karaoke/NoteScore.h"
#include "playalong/karaoke/PitchLanes.h"

namespace Kelvaro::Notation {

/// The bar of a note that is to be sung, in its tone's colour. Its rim turns green as it scores.
class KaraokeNote final : public KaraokeBar, public NoteScore {
public:
    int noteNumber = 0;
    int lineBase = 0;  // semitones above the song's centre
    PitchHeightType pitchHeight = PitchHeightType::Normal;

    void draw(engine::Painter& painter) override;

private:
    engine::Rect area() const override { return areaOf(ticksOn, ticksOff, lineBase); }
};

}  // namespace Kelvaro::Notation
