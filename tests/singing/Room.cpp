/*
 * Mixes what a simulated microphone records: noise, the loudspeaker's echo and the sounds given to
 * make. These wait in a queue whose front lies at comingAt_ on the loudspeaker's sample count.
 * make and fill both call passTo first, which keeps the queue in step with that count.
 */
#include "tests/singing/Room.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/microphone/Microphone.h"

using namespace engine;

Room::Room(Echo echo) : echo_(echo) {
    microphone().plugIn(MadeSound().rest(0.01).clip(device));
    microphone().room = [this](std::span<float> samples) { fill(samples); };
}

Room::~Room() {
    microphone().room = nullptr;
    microphone().unplug(device);
}

void Room::make(const MadeSound& sound, double later) {
    passTo(audio().mixer.played().count());
    const auto start = std::size_t(std::max(later, 0.) * MadeSound::rate);
    coming_.resize(std::max(coming_.size(), start + sound.samples.size()));
    for (std::size_t i = 0; i < sound.samples.size(); ++i) coming_[start + i] += sound.samples[i];
}

/// What is made while nobody listens is lost.
void Room::passTo(std::int64_t sample) {
    // With the front at 1000, 200 samples waiting and 1300 wanted, all 200 go. A sample before the
    // front removes nothing.
    const std::int64_t lost = std::clamp<std::int64_t>(sample - comingAt_, 0, std::ssize(coming_));
    coming_.erase(coming_.begin(), coming_.begin() + lost);
    comingAt_ = sample;
}

void Room::fill(std::span<float> samples) {
    struct Path {
        int later;  // samples after what comes straight
        float share;
    };
    constexpr Path paths[]{{0, 1},         {131, -0.45f}, {397, 0.35f},   {883, 0.25f},
                           {1627, -0.18f}, {2909, 0.1f},  {4603, -0.05f}, {7919, 0.015f}};
    constexpr float noise = 0.001f;
    const PlayedSound& played = audio().mixer.played();
    std::int64_t heard = played.count() - std::ssize(samples) - std::int64_t(echo_.delay * Mixer::rate);
    passTo(played.count() - std::ssize(samples));
    // The loop takes one waiting sample for each recorded one, so the front then lies at the
    // block's end, even if the queue ran empty.
    comingAt_ = played.count();
    for (float& sample : samples) {
        sample = noise * (float(chance_() % 2001) / 1000 - 1);
        if (echo_.gain > 0)
            for (const Path& path : paths) sample += echo_.gain * path.share * played.at(heard - path.later);
        ++heard;
        if (coming_.empty()) continue;
        sample += coming_.front();
        coming_.pop_front();
    }
}
