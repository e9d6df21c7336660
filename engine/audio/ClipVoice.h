#pragma once

#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/ClipStream.h"
#include "engine/audio/PitchShifter.h"
#include "engine/audio/Ramp.h"
#include "engine/audio/Voice.h"

namespace engine {

/// One playing of a clip. It waits for a clip that is still being decoded.
class ClipVoice : public Voice {
public:
    struct Settings {
        std::int64_t from = 0;   // sample of the clip to begin with
        std::int64_t delay = 0;  // samples of silence before it
        float volume = 1;
        float speed = 1;  // 2 is twice as fast and, unless it keeps its pitch, an octave higher
        bool keepsPitch = false;
        int semitone = 0;
        bool loop = false;
        bool isPaused = false;
    };

    ClipVoice(std::shared_ptr<const AudioClip> clip, const Settings& settings);
    ~ClipVoice() override { --clip_->voices_; }

    const std::shared_ptr<const AudioClip>& clip() const { return clip_; }
    void feed() override;

    // On the sound thread.

    void setVolume(float volume);
    void setSpeed(float speed) { speed_ = speed; }
    void setKeepsPitch(bool keepsPitch) { keepsPitch_ = keepsPitch; }
    void setSemitone(int semitone) { semitone_ = semitone; }
    void setLoop(bool loop) { loop_ = loop; }
    void setPaused(bool isPaused);
    /// Fades out and ends.
    void stop();
    void mix(float* out, int frames, std::int64_t now) override;

    /// Samples of the clip that have been played when `now` samples had been heard; it counts on
    /// when the clip begins again. From any thread.
    double playedAt(double now) const;

private:
    /// Where the playing was at the end of a block, in one piece for other threads.
    struct Mark {
        std::uint32_t played;  // samples of the clip
        std::uint32_t now;     // samples mixed
    };

    double pace() const;
    double transposition() const;
    void fadeTo(float presence);
    bool canPlay(int frames) const;
    void play(float* out, int frames);
    void fetch(std::size_t frames);
    void read(float* stereo, std::int64_t frames);

    const std::shared_ptr<const AudioClip> clip_;
    std::unique_ptr<ClipStream> ownStream_;
    std::atomic<ClipStream*> stream_ = nullptr;  // of a long clip, from when it is there
    const std::int64_t from_;
    std::int64_t delay_;
    Ramp volume_, presence_;
    float speed_;
    bool keepsPitch_;
    int semitone_;
    PitchShifter shifter_;
    bool loop_, isPaused_;
    bool isStopping_ = false, hasBegun_ = false;

    // The clip's samples around the present one, as stereo: one before it, two and more after it.
    std::vector<float> near_;
    std::size_t nearFrames_ = 1;
    double fraction_ = 0;  // of the way from the present sample to the next
    std::int64_t next_;    // sample of the clip to be read next
    std::int64_t played_;
    std::int64_t silence_ = 0;  // samples read beyond the end

    std::atomic<Mark> mark_;
    std::atomic<float> pace_ = 0;  // when it was last played: samples of the clip to one that is heard
};

}  // namespace engine
