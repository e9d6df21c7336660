#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/audio/Voice.h"
#include "engine/midi/ShortMessage.h"
#include "engine/midi/synthesizer/Leveller.h"
#include "engine/midi/synthesizer/MidiSchedule.h"
#include "engine/midi/synthesizer/Room.h"
#include "engine/midi/synthesizer/SoundFont.h"

namespace engine {

/// Turns messages into sound, each at its own sample.
///
/// The library begins notes only between its blocks, which are 1.45 ms apart. So two of its
/// synthesizers take turns, half a block apart, and a note goes to the one whose block begins nearest
/// to its time. That costs half of what one would at twice the rate.
class Synthesizer : public Voice {
public:
    struct Timed {
        std::int64_t time;  // in the mixer's count of samples
        ShortMessage message;
        int program;  // of a note on
    };

    Synthesizer();

    SoundFont& soundFont() { return *soundFont_; }

    // On the sound thread.

    void take(const Timed& timed);
    void mix(float* out, int frames, std::int64_t now) override;

private:
    static constexpr int turnFrames = FluidSynth::blockFrames / 2;

    void takeTurn(std::int64_t start);
    void applyWhatIsDue(std::int64_t start);
    void apply(const Timed& timed, bool isOverdue);
    bool tryToStrike(const Timed& note);

    std::shared_ptr<SoundFont> soundFont_;
    std::vector<Timed> coming_;   // by time
    std::vector<Timed> waiting_;  // notes, for their instrument
    std::array<int, MidiSchedule::channelCount> programs_;
    int player_ = 0;                                                          // whose turn it is
    std::array<std::array<float, 2 * FluidSynth::blockFrames>, 2> blocks_{};  // each player's last
    std::array<float, 2 * turnFrames> turn_{};
    int turnUsed_ = turnFrames;
    int framesUntilRest_ = 0;
    Leveller leveller_;
    Room room_;
};

}  // namespace engine
