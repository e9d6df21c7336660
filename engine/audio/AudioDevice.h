#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "engine/tasks/Task.h"

namespace engine {

class Mixer;
class SdlAudio;

/// The loudspeaker. It is opened in the background, once the first picture is out, and again when
/// it went away and comes back. One that takes no sound keeps the mixer only for some seconds, and gets it
/// again as soon as it asks.
class AudioDevice {
public:
    explicit AudioDevice(Mixer& mixer) : mixer_(mixer) {}

    /// Once a frame.
    void step(double seconds);
    /// Its thread steps the mixer.
    bool isRunning() const { return isMixing_; }
    /// The first try hasn't been answered yet, but soon will be.
    bool isExpected() const { return !wasTried_ && waited_ < 1; }
    /// Nothing can be heard.
    bool isMissed() const { return isMissed_ || !hasLoudspeaker_; }
    /// Seconds of sound heard by now, roughly.
    double heard() const;

private:
    std::shared_ptr<SdlAudio> open();
    void lookForIt(double seconds);
    void lookForLoudspeaker(double seconds);
    void followFlow(double seconds);
    void miss(const std::string& why);
    void fill(float* stereo, int frames);

    Mixer& mixer_;
    std::optional<Task<std::shared_ptr<SdlAudio>>> opening_;
    std::optional<Task<bool>> looking_;
    double untilNextTry_ = 0.001, pause_ = 1;  // seconds
    double untilNextLook_ = 0;
    double waited_ = 0, stoodStill_ = 0;
    bool wasTried_ = false, isMissed_ = false, hasLoudspeaker_ = true;
    std::atomic<bool> hasAsked_ = false;  // for sound, since the last frame
    std::atomic<bool> isMixing_ = false;
    std::atomic<double> start_ = 0;   // when the first sample was heard, by the steady clock
    std::shared_ptr<SdlAudio> open_;  // the last member: closing it ends the thread that uses the others
};

}  // namespace engine
