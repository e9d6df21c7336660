#include "engine/microphone/EchoGate.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {
constexpr float silence = 1e-8f;
}

float EchoGate::partToLearnFrom(float played, float heard) {
    constexpr float usualEcho = 0.5f, forgetting = 1.006f, overwhelming = 16;
    follow(played);
    if (ringing_ < silence) return 1;
    quietest_ = std::clamp(heard / ringing_, usualEcho, quietest_ * forgetting);
    const float loudestEcho = quietest_ * ringing_;
    return heard > overwhelming * loudestEcho ? loudestEcho / heard : 1;
}

bool EchoGate::passes(float played, float heard, float left) {
    constexpr float slowly = 0.002f;
    left_ = std::lerp(left_, left, 0.3f);
    if (ringing_ < silence) return true;

    secondsLearned_ += float(blockFrames) / Mixer::rate;
    meanPlayed_ = std::lerp(meanPlayed_, played, slowly);
    meanEcho_ = std::lerp(meanEcho_, std::max(heard - left, 0.f), slowly);
    // How much of what is played comes back: none with headphones, and at first perhaps all.
    const float returned = meanEcho_ / (meanPlayed_ + silence) + std::exp(-secondsLearned_ / 0.5f);
    // How much of that the filter may have missed: ever less.
    const float missed = std::lerp(0.1f, 0.5f, std::exp(-secondsLearned_ / 8));
    // After a loud sound the filter may add what it should take away.
    const bool isMade = left > 1.5f * heard;
    return !isMade && left_ > missed * returned * ringing_;
}

void EchoGate::follow(float played) {
    constexpr float dyingAway = 0.87f;  // 60 dB in 0.6 s
    const float smoothed = std::lerp(recent_[newest_], played, 0.2f);
    newest_ = (newest_ + 1) % recent_.size();
    recent_[newest_] = smoothed;
    ringing_ = std::max(ringing_ * dyingAway, std::ranges::max(recent_));
}

}  // namespace engine
