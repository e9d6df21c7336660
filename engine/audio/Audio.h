#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioClock.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Service.h"

namespace engine {

class SceneObject;

/// One owner's say in how loud a group is. Those of all owners multiply, and each ends with its owner.
class VolumeHold {
public:
    explicit VolumeHold(AudioGroup group) : group_(group) {}
    ~VolumeHold() { set(1); }
    VolumeHold(const VolumeHold&) = delete;

    AudioGroup group() const { return group_; }
    float share() const { return share_; }
    void set(float share);

private:
    const AudioGroup group_;
    float share_ = 1;
};

/// All that is heard. Objects sound through an `AudioSource`; anything else that makes samples is a
/// `Voice` added to the mixer.
///
/// Out of sight there is no device: each frame mixes as many samples as it lasts, so the same steps
/// give the same sound, and `heard` tells what it was.
class Audio : public Service<Audio> {
public:
    explicit Audio(bool hasDevice);

    /// Seconds of sound heard since the start. It stands still while sound is paused, and goes on
    /// where there is no device.
    double now() const { return clock_.now(); }

    float volume() const { return volume_; }
    void setVolume(float volume);
    /// What the holds on it have left.
    float volume(AudioGroup group) const;

    /// There is no loudspeaker to be had. It is looked for again and again.
    bool isSilent() const { return hasDevice_ && device_.isMissed(); }

    /// Everything stands still and goes on later, as when the app is put away.
    bool isPaused() const { return isPaused_; }
    void setPaused(bool isPaused);

    /// Has the clips decoded that the components of a new scene name, so that they sound at once.
    void prepare(const SceneObject& tree);

    /// The last seconds, at most thirty; only where there is no device.
    AudioClip heard(double seconds) const;

    /// At the start of a frame, that many seconds after the one before.
    void beginFrame(double seconds);
    /// What was started and changed in the frame becomes heard.
    void endFrame() { mixer.send(); }

    Mixer mixer;

private:
    friend VolumeHold;

    void take(const VolumeHold& hold);
    void mix(double seconds);

    const bool hasDevice_;
    AudioDevice device_{mixer};
    AudioClock clock_;
    float volume_ = 1;
    std::vector<const VolumeHold*> holds_;  // that say something
    bool isPaused_ = false;
    double unmixed_ = 0;  // samples that are still owed, less than one
    std::vector<float> heard_;
};

inline Audio& audio() { return Audio::current(); }

}  // namespace engine
