/*
 * Sums the voices by group and then all groups into one stereo signal. The main thread keeps the
 * owning pointers and queues every change as a call; the sound thread runs these at the start of
 * `mix` and works with bare pointers in `groups_`. A voice therefore leaves in two steps: out of
 * its group by a call, then freed on the main thread once that call is through.
 */
#include "engine/audio/Mixer.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int pauseRamp = Mixer::rate / 100;

void addTo(float* sum, const float* samples, int count) {
    for (int i = 0; i < count; ++i) sum[i] += samples[i];
}

}  // namespace

Mixer::Mixer() {
    // Room for the most voices at once, so that adding one on the sound thread never allocates.
    for (Group& group : groups_) group.voices.reserve(mostVoices);
}

void Mixer::add(std::shared_ptr<Voice> voice, AudioGroup group) {
    if (playing_.size() < mostVoices)
        post([voices = &groups_[int(group)].voices, added = voice.get()] { voices->push_back(added); });
    else
        voice->end();  // still kept for a while: there may be calls on their way to it
    playing_.push_back({std::move(voice), group});
}

void Mixer::setVolume(float volume) {
    post([this, volume] { volume_.moveTo(volume, volumeRamp); });
}

void Mixer::setVolume(AudioGroup group, float volume) {
    post([ramp = &groups_[int(group)].volume, volume] { ramp->moveTo(volume, volumeRamp); });
}

void Mixer::setPaused(bool isPaused) {
    post([this, isPaused] {
        isPaused_ = isPaused;
        presence_.moveTo(isPaused ? 0 : 1, pauseRamp);
    });
}

void Mixer::send() {
    // Goes first so that ended voices aren't fed any more and their removal is sent with this very
    // batch.
    letGo();
    for (Playing& playing : playing_) playing.voice->feed();
    calls_.send();
}

void Mixer::letGo() {
    std::erase_if(playing_, [this](Playing& playing) {
        // Whoever still holds it may send it more calls.
        if (!playing.voice->hasEnded() || playing.voice.use_count() > 1) return false;
        post([voices = &groups_[int(playing.group)].voices, gone = playing.voice.get()] {
            std::erase(*voices, gone);
        });
        leaving_.push_back({calls_.added(), std::move(playing.voice)});
        return true;
    });
    std::erase_if(leaving_, [done = calls_.done()](Leaving& leaving) { return leaving.after <= done; });
}

void Mixer::mix(float* stereo, int frames) {
    calls_.run();
    for (int count; frames > 0; frames -= count, stereo += 2 * count) {
        count = std::min(frames, blockFrames);
        std::fill_n(stereo, 2 * count, 0.f);
        // In a pause only the rest of the fade is mixed: its 441 samples take a block of 256 and
        // one of 185, then silence follows and `now_` stands still.
        mixBlock(stereo, isPaused_ ? std::min(count, presence_.left()) : count);
        played_.take(stereo, count);
    }
}

void Mixer::mixBlock(float* stereo, int frames) {
    if (frames == 0) return;
    for (Group& group : groups_) mixGroup(group, stereo, frames);
    volume_.apply(stereo, frames);
    presence_.apply(stereo, frames);
    limiter_.apply(stereo, frames);
    // Moved on after the groups, because the voices take `now()` as the beginning of the block.
    now_.store(now() + frames, std::memory_order_release);
}

void Mixer::mixGroup(Group& group, float* stereo, int frames) {
    std::array<float, 2 * blockFrames> sum{}, one;
    for (Voice* voice : group.voices) {
        if (voice->hasEnded()) continue;
        // A voice may fill only part of the block, or nothing at all, so the former voice's
        // samples must be gone.
        std::fill_n(one.data(), 2 * frames, 0.f);
        voice->mix(one.data(), frames, now());
        voice->latest.take(one.data(), frames);
        addTo(sum.data(), one.data(), 2 * frames);
    }
    group.volume.apply(sum.data(), frames);
    addTo(stereo, sum.data(), 2 * frames);
}

}  // namespace engine
