#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/audio/Voice.h"
#include "engine/midi/ShortMessage.h"
#include "engine/midi/synthesizer/Room.h"
#include "engine/midi/synthesizer/SoundFont.h"

namespace engine {

/// Turns messages into sound, each at its own sample.
///
/// The library begins notes only between its blocks of 64 samples, which at the mixer's rate would
/// be 1.45 ms apart. So it runs at twice that rate, and its samples are thinned out.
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
    static constexpr int blockFrames = 32;  // of the mixer's
    static constexpr int filterFrames = 6;  // of the library's, kept from the block before

    void makeBlock(std::int64_t start);
    void applyWhatIsDue(std::int64_t start);
    void apply(const Timed& timed, bool isOverdue);
    void control(const ShortMessage& message);
    bool tryToStrike(const Timed& note);
    void fadeOut(int channel);
    void render();

    std::shared_ptr<SoundFont> soundFont_;
    fluid_synth_t* synth_ = nullptr;
    std::vector<Timed> coming_;   // by time
    std::vector<Timed> waiting_;  // notes, for their instrument
    std::array<int, midiChannelCount> programs_;
    std::array<float, 2 * (filterFrames + 2 * blockFrames)> fine_{};
    std::array<float, 2 * blockFrames> block_{};
    int blockUsed_ = blockFrames;
    int framesUntilRest_ = 0;
    Room room_;
};

}  // namespace engine
