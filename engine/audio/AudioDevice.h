#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "engine/tasks/Task.h"

namespace engine {

class Mixer;
class SdlAudio;

/// The loudspeaker. It is opened in the background, once the first picture is out, and again when
/// it went away and comes back.
class AudioDevice {
public:
    explicit AudioDevice(Mixer& mixer) : mixer_(mixer) {}

    /// Once a frame.
    void step(double seconds);
    /// Its thread steps the mixer.
    bool isRunning() const { return bool(open_); }
    /// The first try hasn't been answered yet, but soon will be.
    bool isExpected() const { return !wasTried_ && waited_ < 1; }
    /// The last try found none.
    bool isMissed() const { return isMissed_; }
    /// Seconds of sound heard by now, roughly.
    double heard() const;

private:
    std::shared_ptr<SdlAudio> open();
    void lookForIt(double seconds);
    void miss(const std::string& why);
    void fill(float* stereo, int frames);

    Mixer& mixer_;
    std::optional<Task<std::shared_ptr<SdlAudio>>> opening_;
    double untilNextTry_ = 0.001, pause_ = 1;  // seconds
    double waited_ = 0;
    bool wasTried_ = false, isMissed_ = false;
    std::atomic<double> start_ = 0;   // when the first sample was heard, by the steady clock
    std::shared_ptr<SdlAudio> open_;  // the last member: closing it ends the thread that uses the others
};

}  // namespace engine
