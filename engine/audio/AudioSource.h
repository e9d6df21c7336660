#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

class ClipVoice;

/// Plays sounds: its own clip, and others on top of it. They end when the object is hidden or the
/// component switched off; hiding and showing it in one frame plays it anew.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1;         // 0 to 1
    float pitch = 1;          // 2 is twice as fast and an octave higher
    bool keepsPitch = false;  // its clip then is only faster; down to half and up to double speed
    int semitone = 0;         // its clip sounds that much higher and no faster; -12 to 12
    bool loop = false;
    bool mute = false;
    bool playWhenShown = false;
    AudioGroup group = AudioGroup::Effects;  // for sounds that begin from now on
    Event<> onEnd;                           // the clip has played to its end, not been stopped

    /// From the start, also when it is playing; but goes on where it was paused.
    void play();
    void playDelayed(double seconds);
    void pause();
    /// Goes on after `pause`, and does nothing otherwise.
    void resume();
    void stop();
    /// Another sound on top of what is playing.
    void playOnce(std::shared_ptr<AudioClip> sound, float loudness = 1);

    /// Not while it is paused.
    bool isPlaying() const;
    /// Seconds from the start of the clip; 0 when it isn't playing.
    double time() const;
    /// Goes on from there; when it isn't playing, `play` begins there.
    void setTime(double seconds);
    /// Of the clip, in seconds; 0 without one.
    double length() const { return clip ? clip->length() : 0; }

    /// The newest 256 samples of the clip's left side as they were played, in no particular order.
    std::array<float, 256> latestSamples() const;

    void onEnable() override;
    void onFrame() override;
    void onBeforeDraw() override;
    void onDisable() override;

    FIELDS(clip, volume, pitch, keepsPitch, semitone, loop, mute, playWhenShown, group, onEnd)
    OPERATIONS(play, playDelayed, pause, resume, stop, setTime)

private:
    /// What the sound thread has been told.
    struct Told {
        float volume, pitch;
        bool keepsPitch;
        int semitone;
        bool loop;
        bool operator==(const Told&) const = default;
    };
    struct Extra {
        std::shared_ptr<ClipVoice> voice;
        float loudness;
    };

    Told wanted() const { return {mute ? 0 : volume, pitch, keepsPitch, semitone, loop}; }
    bool hasVoice() const;
    void begin(double from, double delay);
    void endVoice();
    void silence();

    std::shared_ptr<ClipVoice> voice_;
    std::vector<Extra> extras_;
    Told told_{};
    bool isPaused_ = false;
    double startTime_ = 0;  // where the next `play` begins
};

}  // namespace engine
