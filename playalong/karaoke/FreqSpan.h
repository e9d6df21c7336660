#pragma once

#include <utility>
#include <vector>

#include "engine/graphics/shapes/LineStrip.h"
#include "playalong/karaoke/KaraokeNote.h"

namespace Kelvaro::Notation {

/// What was sung at one pitch without a break: a bar, and a line that follows the voice within it.
class FreqSpan final : public KaraokeBar {
public:
    int midiNote = 0;  // the song's, where the voice is only a semitone beside it
    int lineBaseIn = 0;
    PitchHeightType pitchHeight = PitchHeightType::None;
    long ticksOn = 0, ticksOff = 0;  // of its first report and its latest
    bool correct = false;
    long maxTicks = 0;      // where the note of a right one ends
    Ref<KaraokeNote> note;  // that it scores for
    /// A wrong one is thin, and lies a little lower (1) or higher (-1) where the voice is flat or sharp.
    int offsetHeightStrength = 0;
    bool useLine = false;

    void AddMidiCents(long ticks, int midiCents);
    /// A wrong one then fades, if it may.
    void Close(bool mayFade);
    /// In the world.
    float middleHeight() const { return area().center().y; }

    void onCreate() override { color = {0.825f, 0.825f, 0.825f, 0.8f}; }
    void onLateFrame() override;
    void draw(engine::Painter& painter) override { drawBar(painter, correct ? Color{0, 1, 1, 0.8f} : color); }

private:
    engine::Rect area() const override;
    void placeLine();

    std::vector<std::pair<long, int>> midiCentList_;  // ticks and cents
    Ref<engine::LineStrip> line_;
    bool isClosed_ = false;
};

}  // namespace Kelvaro::Notation
