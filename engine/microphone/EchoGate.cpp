#include "engine/microphone/EchoGate.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {
constexpr float silence = 1e-8f;
}

bool EchoGate::returnsNothing(float played, float heard) {
    constexpr float inaudible = 2e-6f, least = 0.001f, most = 100, forgetting = 1.003f;
    follow(played);
    heardLately_ = std::lerp(heardLately_, heard, 0.05f);
    // As the music begins, its echo is still on the way.
    if (std::ranges::min(recent_) > silence) {
        const float returned = heardLately_ / ringing_;
        quietest_ = std::clamp(returned, least, quietest_ * forgetting);
        // Settles where three blocks in ten are quieter: even a busy child leaves so many.
        usual_ = std::clamp(usual_ * (returned < usual_ ? 0.993f : 1.003f), least, most);
    }
    return quietest_ * ringing_ < inaudible;
}

float EchoGate::mostReturned() const {
    constexpr float loudest = 8;  // of a tune's notes, against the usual
    return loudest * usual_ * ringing_;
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
