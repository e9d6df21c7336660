/*
 * Turns a clip into sound at any speed, block by block. The main thread builds the voice and calls
 * `feed`, which opens a stream for a long clip; the setters and `mix` run on the sound thread.
 * There `play` pulls samples into `near_` through `fetch` and `read`, interpolates between them,
 * then shifts the pitch and applies the volumes. After each block that was played `mark_` is
 * published, from which `playedAt` works out the position for other threads.
 */
#include "engine/audio/ClipVoice.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Mixer.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr int startRamp = Mixer::rate / 1000;  // short, so that a drum keeps its edge
constexpr int stopRamp = Mixer::rate / 200;
constexpr double fastest = 8;  // samples of the clip to one that is heard
// The curve needs one sample before the present one and two after it, so four frames are carried
// from block to block.
constexpr std::size_t around = 4;

/// Between the second and the third of four stereo samples, along a smooth curve.
void interpolate(const float* samples, float way, float* out) {
    for (int channel = 0; channel < 2; ++channel) {
        const float a = samples[channel], b = samples[channel + 2], c = samples[channel + 4],
                    d = samples[channel + 6];
        const float slope = (c - a) / 2;
        const float bend = a - 2.5f * b + 2 * c - d / 2;
        const float twist = (d - a) / 2 + 1.5f * (b - c);
        // Meets the second sample at 0 and the third at 1. Halfway through 0, 1, 1, 0 it gives
        // 1.125, so it can rise above its neighbours.
        out[channel] = ((twist * way + bend) * way + slope) * way + b;
    }
}

}  // namespace

ClipVoice::ClipVoice(std::shared_ptr<const AudioClip> clip, const Settings& settings)
    : clip_(std::move(clip)),
      from_(settings.from),
      delay_(settings.delay),
      volume_(settings.volume),
      presence_(0),
      speed_(settings.speed),
      keepsPitch_(settings.keepsPitch),
      semitone_(settings.semitone),
      loop_(settings.loop),
      isPaused_(settings.isPaused),
      near_(2 * (std::size_t(fastest) * Mixer::blockFrames + 1 + around)),
      next_(settings.from),
      played_(settings.from),
      mark_(Mark{std::uint32_t(settings.from), 0}) {
    ++clip_->voices_;
    clip_->prepare();
    if (!isPaused_) presence_.moveTo(1, startRamp);
}

void ClipVoice::feed() {
    if (!clip_->isReady() || !clip_->isLong()) return;
    if (ownStream_) return ownStream_->feed();
    try {
        ownStream_ = std::make_unique<ClipStream>(clip_->file_, from_);
        // Published after the stream's constructor has decoded its first portion; the acquire in
        // `canPlay` makes sure that the sound thread sees it filled.
        stream_.store(ownStream_.get(), std::memory_order_release);
    } catch (const std::exception& error) {
        logError("The sound {0} can't be played: {1}", clip_->path(), error.what());
        end();
    }
}

void ClipVoice::setVolume(float volume) { volume_.moveTo(volume, Mixer::volumeRamp); }

void ClipVoice::setPaused(bool isPaused) {
    isPaused_ = isPaused;
    fadeTo(isPaused ? 0 : 1);
}

void ClipVoice::stop() {
    isStopping_ = true;
    fadeTo(0);
}

void ClipVoice::fadeTo(float presence) {
    const int firstRamp = presence > 0 ? startRamp : 0;
    // Before anything has been heard there is nothing to fade out, so pausing or stopping takes no
    // time. Later both directions take 220 samples, against 44 for a fresh start.
    presence_.moveTo(presence, hasBegun_ ? stopRamp : firstRamp);
}

void ClipVoice::mix(float* out, int frames, std::int64_t now) {
    // A paused or stopping voice is mixed only for the rest of its fade. After that a pause also
    // halts the delay.
    if (isPaused_ || isStopping_) frames = std::min(frames, presence_.left());
    // With a delay of 300 and blocks of 256, the first block is all silence and the second begins
    // playing after 44 frames.
    const int wait = int(std::min<std::int64_t>(delay_, frames));
    delay_ -= wait;
    if (frames > wait && canPlay(frames - wait)) {
        play(out + 2 * wait, frames - wait);
        mark_.store({std::uint32_t(played_), std::uint32_t(now + frames)}, std::memory_order_release);
    }
    if (isStopping_ && presence_.left() == 0) end();
}

double ClipVoice::pace() const {
    const double pace = double(speed_) * clip_->rate() / Mixer::rate;
    return pace > 0 ? std::min(pace, fastest) : 0;  // 0 also for what is no number
}

/// What is left to be done once the clip runs at its speed: 2 is an octave up.
double ClipVoice::transposition() const {
    // Twelve semitones make 2. With a kept pitch at double speed and no semitone the result is
    // 0.5, which takes back the octave that the speed added.
    const double shift = std::exp2(semitone_ / 12.);
    return keepsPitch_ && speed_ > 0 ? shift / speed_ : shift;
}

bool ClipVoice::canPlay(int frames) const {
    if (!clip_->isReady()) return false;
    if (!clip_->isLong()) return true;
    const ClipStream* stream = stream_.load(std::memory_order_acquire);
    // Asks for a little more than `play` can use, 261 frames for 256 at pace 1. If they aren't
    // there the whole part stays silent and nothing is skipped.
    return stream && stream->available() >= std::int64_t(pace() * frames) + std::int64_t(around) + 1;
}

void ClipVoice::play(float* out, int frames) {
    hasBegun_ = true;
    const double pace = this->pace();
    const double end = fraction_ + pace * frames;
    const auto passed = std::size_t(end);
    // At pace 1 the first block of 256 reads 259 frames, as only the silent one before the start
    // is there; later blocks read 256.
    fetch(passed + around);
    if (pace == 1 && fraction_ == 0)
        std::copy_n(near_.begin() + 2, 2 * frames, out);
    else
        for (int i = 0; i < frames; ++i) {
            const double at = fraction_ + pace * i;
            const auto index = std::size_t(at);
            interpolate(&near_[2 * index], float(at - double(index)), out + 2 * i);
        }
    if (const double ratio = transposition(); ratio != 1) shifter_.apply(out, frames, ratio);
    volume_.apply(out, frames);
    presence_.apply(out, frames);

    // The last four frames move to the front, so the next block again finds the present sample in
    // second place.
    std::copy_n(near_.begin() + 2 * passed, 2 * around, near_.begin());
    nearFrames_ = around;
    fraction_ = end - double(passed);
    played_ += std::int64_t(passed);
    pace_.store(float(pace), std::memory_order_relaxed);
    if (silence_ >= std::int64_t(around) - 1) Voice::end();  // the present sample lies beyond the end
}

void ClipVoice::fetch(std::size_t frames) {
    if (frames <= nearFrames_) return;
    read(&near_[2 * nearFrames_], std::int64_t(frames - nearFrames_));
    nearFrames_ = frames;
}

void ClipVoice::read(float* stereo, std::int64_t frames) {
    const auto& content = clip_->content_;
    while (frames > 0) {
        // Once silence has been read, switching the loop on no longer brings the clip back, and
        // the voice runs out.
        if (loop_ && silence_ == 0 && next_ >= content.frames && content.frames > 0) next_ = 0;
        const std::int64_t count = std::min(frames, content.frames - next_);
        if (count <= 0) break;
        // The stream goes round the file by itself; `next_` only keeps step with it.
        if (ClipStream* stream = stream_.load(std::memory_order_relaxed))
            stream->read(stereo, count);
        else
            toStereo(&content.samples[std::size_t(next_ * content.channels)], content.channels, count,
                     stereo);
        stereo += 2 * count;
        next_ += count;
        frames -= count;
    }
    std::fill_n(stereo, 2 * frames, 0.f);
    silence_ += frames;
}

double ClipVoice::playedAt(double now) const {
    const Mark mark = mark_.load(std::memory_order_acquire);
    // What was mixed last is heard a little later.
    double ahead = std::int32_t(mark.now - std::uint32_t(std::int64_t(now)));
    // If 1000 samples were mixed, 600 are heard and the pace is 0.5, the position lies 200 samples
    // before the mark. The difference of the 32-bit counts stays right when they wrap round. An
    // old mark, as in a pause, counts as it stands.
    if (ahead < 0 || ahead > Mixer::rate) ahead = 0;
    return std::max(double(from_), mark.played - ahead * pace_.load(std::memory_order_relaxed));
}

}  // namespace engine
