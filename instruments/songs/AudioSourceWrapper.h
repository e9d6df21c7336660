#pragma once

#include <memory>
#include <optional>

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// A recording that goes with a song: its music or its vocals. While it isn't enabled, or has no
/// source to sound through, it does nothing and leaves the source alone.
class AudioSourceWrapper {
public:
    engine::Ref<engine::AudioSource> source;
    bool Enabled = false;

    bool isValid() const { return Enabled && source; }
    bool hasRecording() const { return isValid() && source->clip; }
    bool isPlaying() const { return isValid() && source->isPlaying(); }
    /// In seconds.
    double time() const { return isValid() ? source->time() : 0; }

    /// Switching it off pauses it.
    void setEnabled(bool isEnabled);
    void setClip(std::shared_ptr<engine::AudioClip> clip);
    /// The pitch stays, as that of the song's notes does.
    void setSpeed(float speed);
    void setSemitone(int semitone);
    void setVolume(float volume);
    void setTime(double seconds);

    /// After `delay` seconds.
    void playFrom(double seconds, double delay);
    void pause();
    void stop();

private:
    /// What is set while it is off waits here.
    struct Waiting {
        std::optional<std::shared_ptr<engine::AudioClip>> clip;
        std::optional<float> speed, volume;
        std::optional<int> semitone;
    };

    void handOver();

    Waiting waiting_;
};

}  // namespace Kelvaro
