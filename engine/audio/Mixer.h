#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/audio/Limiter.h"
#include "engine/audio/PlayedSound.h"
#include "engine/audio/Ramp.h"
#include "engine/audio/SoundCalls.h"
#include "engine/audio/Voice.h"

namespace engine {

/// Each kind of sound has a volume of its own.
enum class AudioGroup { Effects, Music, Speech };

/// Brings all voices together and counts the samples. It is stepped by the device's thread, or by
/// the main thread where there is no device; what is called the sound thread is whichever of them.
class Mixer {
public:
    static constexpr int rate = 44100;
    static constexpr int volumeRamp = rate / 60;  // a frame, so that a fade has no steps
    static constexpr int blockFrames = 256;       // most that a voice is asked for at once
    static constexpr int mostVoices = 192;

    Mixer();

    // On the main thread. All of it takes effect together, with `send`.

    /// Heard until it ends, whether or not somebody else holds on to it.
    void add(std::shared_ptr<Voice> voice, AudioGroup group = AudioGroup::Effects);
    /// Runs a small call on the sound thread, such as a change to a voice that the caller holds.
    void post(const SoundCall& call) { calls_.add(call); }
    void setVolume(float volume);
    void setVolume(AudioGroup group, float volume);
    /// While paused everything stands still, the count of samples too.
    void setPaused(bool isPaused);
    /// Once a frame; also feeds the voices, and frees those that have ended.
    void send();

    // On the sound thread.

    void mix(float* stereo, int frames);

    /// Samples mixed so far.
    std::int64_t now() const { return now_.load(std::memory_order_acquire); }
    const PlayedSound& played() const { return played_; }

private:
    struct Group {
        Ramp volume;
        std::vector<Voice*> voices;
    };
    struct Playing {
        std::shared_ptr<Voice> voice;
        AudioGroup group;
    };
    struct Leaving {
        std::uint64_t after;  // the call that has to be through before the voice is freed
        std::shared_ptr<Voice> voice;
    };

    void letGo();
    void mixBlock(float* stereo, int frames);
    void mixGroup(Group& group, float* stereo, int frames);

    SoundCalls calls_;

    // The main thread's.
    std::vector<Playing> playing_;
    std::vector<Leaving> leaving_;

    // The sound thread's.
    std::array<Group, 3> groups_;
    Ramp volume_, presence_;
    bool isPaused_ = false;
    Limiter limiter_;
    PlayedSound played_;
    std::atomic<std::int64_t> now_ = 0;
};

}  // namespace engine
