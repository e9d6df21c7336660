#include "engine/midi/synthesizer/Room.h"

#include <cmath>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {
constexpr float decaySeconds = 0.9f;  // until the echo is 60 dB down
constexpr float brightness = 0.45f;   // walls swallow high notes sooner
constexpr float loudness = 0.06f;
constexpr float notQuiteNothing = 1e-12f;  // numbers very near 0 are slow to reckon with
}  // namespace

Room::Path::Path(int samples)
    : delay(samples), gain(std::pow(0.001f, float(samples) / Mixer::rate / decaySeconds)) {}

// The lengths are primes, so that echoes don't fall together and ring.
Room::Room()
    : scatterers_{Delay(149), Delay(367), Delay(557)},
      paths_{Path(1123), Path(1459), Path(1777), Path(2179)} {}

/// Turns a click into many, and leaves every pitch as loud as it was.
float Room::scatter(float sample) {
    constexpr float share = 0.6f;
    for (Delay& delay : scatterers_) {
        const float before = delay.oldest(), now = sample + share * before;
        delay.push(now);
        sample = before - share * now;
    }
    return sample;
}

void Room::apply(float* stereo, int frames) {
    for (float* frame = stereo; frame < stereo + 2 * frames; frame += 2) {
        const float input = scatter(frame[0] + frame[1] + notQuiteNothing);
        float sum = 0;
        for (Path& path : paths_) sum += path.arrived += brightness * (path.delay.oldest() - path.arrived);
        // Each path feeds all others, and together they keep their energy.
        for (Path& path : paths_) path.delay.push(input + path.gain * (path.arrived - sum / 2));
        frame[0] += loudness * (paths_[0].arrived - paths_[2].arrived);
        frame[1] += loudness * (paths_[1].arrived - paths_[3].arrived);
    }
}

}  // namespace engine
