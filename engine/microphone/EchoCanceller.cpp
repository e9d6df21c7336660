/*
 * Takes the sound of the loudspeaker out of the microphone's. keepInStep chooses which played
 * sample goes with the next one heard and must run before the first add, which reads that place.
 * When add gives true a block is full, and cleanBlock has to come before further samples overwrite
 * it. It runs the speex filter, gives back what that took too much of, and silences blocks the
 * gate turns down.
 */
#include "engine/microphone/EchoCanceller.h"

#include <speex/speex_echo.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {

constexpr int echoTail = Mixer::rate * 3 / 10;
constexpr float fullScale = 32767;

float powerOf(std::span<const std::int16_t> block) {
    float sum = 0;
    for (const float sample : block) sum += sample * sample;
    // Mean square, with full scale as 1: a steady 16384 gives about 0.25.
    return sum / (float(block.size()) * fullScale * fullScale);
}

}  // namespace

EchoCanceller::EchoCanceller(const PlayedSound& played)
    : played_(played), filter_(speex_echo_state_init(blockFrames, echoTail), speex_echo_state_destroy) {
    int rate = Mixer::rate;
    speex_echo_ctl(filter_.get(), SPEEX_ECHO_SET_SAMPLING_RATE, &rate);
}

/// The filter needs the two streams at a steady distance, so that changes only where it must: when the
/// loudspeaker's thread is later than ever before, or the devices have drifted far apart.
void EchoCanceller::keepInStep(std::int64_t coming) {
    constexpr std::int64_t margin = 64, furthestBehind = Mixer::rate / 20;
    const std::int64_t latest = played_.count() - coming;
    // With latest at 9500, next_ starts at 9436 and add moves it on; it stays untouched until it
    // passes latest or falls too far behind.
    if (!next_ || *next_ > latest || *next_ < latest - furthestBehind) next_ = latest - margin;
}

bool EchoCanceller::add(float sample) {
    heard_[filled_] = std::int16_t(sample * fullScale);
    reference_[filled_] = std::int16_t(std::clamp(played_.at((*next_)++), -1.f, 1.f) * fullScale);
    filled_ = (filled_ + 1) % blockFrames;
    return filled_ == 0;
}

/// What was taken out beyond the loudest echo there can be.
void EchoCanceller::giveBack(Block& left) {
    Block taken;
    std::ranges::transform(heard_, left, taken.begin(), [](int heard, int kept) {
        return std::int16_t(std::clamp(heard - kept, -int(fullScale), int(fullScale)));
    });
    const float power = powerOf(taken), most = gate_.mostReturned();
    // Power goes with the square of the amplitude: 0.04 taken where 0.01 is allowed gives a share
    // of 0.5.
    const float before = std::exchange(echoShare_, power > most ? std::sqrt(most / power) : 1);
    for (int i = 0; i < blockFrames; ++i) {
        // Glides on from the last block's share, as a jump between blocks could be heard.
        const float share = std::lerp(before, echoShare_, float(i) / blockFrames);
        left[i] = std::int16_t(float(heard_[i]) - share * float(taken[i]));
    }
}

std::span<const float> EchoCanceller::cleanBlock() {
    const float played = powerOf(reference_), heard = powerOf(heard_);
    const bool hasEcho = !gate_.returnsNothing(played, heard);
    constexpr Block nothing{};
    Block left;
    // Runs without echo too, so that the filter misses nothing of what is played; it gets silence
    // then in place of the voice.
    speex_echo_cancellation(filter_.get(), hasEcho ? heard_.data() : nothing.data(), reference_.data(),
                            left.data());
    if (!hasEcho) left = heard_;
    giveBack(left);
    const bool passes = !hasEcho || gate_.passes(played, heard, powerOf(left));
    std::ranges::transform(left, clean_.begin(),
                           [=](float sample) { return passes ? sample / fullScale : 0; });
    return clean_;
}

}  // namespace engine
