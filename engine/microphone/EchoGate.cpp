#include "engine/microphone/EchoGate.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Mixer.h"

namespace engine {

bool EchoGate::passes(const Powers& block) {
    constexpr float silence = 1e-8f, slowly = 0.002f;
    left_ = std::lerp(left_, block.left, 0.3f);
    const float played = playedLately(block.played);
    if (played < silence) return true;

    secondsLearned_ += float(blockFrames) / Mixer::rate;
    meanPlayed_ = std::lerp(meanPlayed_, block.played, slowly);
    meanEcho_ = std::lerp(meanEcho_, std::max(block.heard - block.left, 0.f), slowly);
    // How much of what is played comes back: none with headphones, and at first perhaps all.
    const float returned = meanEcho_ / (meanPlayed_ + silence) + std::exp(-secondsLearned_ / 0.5f);
    // How much of that the filter may have missed: ever less.
    const float missed = std::lerp(0.1f, 0.5f, std::exp(-secondsLearned_ / 8));
    return left_ > missed * returned * played;
}

/// The loudest that may still be on its way, or ringing in the room.
float EchoGate::playedLately(float played) {
    constexpr float dyingAway = 0.87f;  // 60 dB in 0.6 s
    const float smoothed = std::lerp(recent_[newest_], played, 0.2f);
    newest_ = (newest_ + 1) % recent_.size();
    recent_[newest_] = smoothed;
    return ringing_ = std::max(ringing_ * dyingAway, std::ranges::max(recent_));
}

}  // namespace engine
