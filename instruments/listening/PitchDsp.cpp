#include "instruments/listening/PitchDsp.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Kelvaro::Pitch {

namespace {

constexpr int semitone = PitchDsp::kCourseOctaveSteps / 12;  // in candidates, as the next three
constexpr int firstOfLowBand = 258;                          // about 250 Hz
constexpr int climbReach = 11;
constexpr int shoulder = 5;  // how far from a peak its sharpness is judged

// Noise matches itself with a ratio of about 100.
constexpr float promisingRatio = 200, convincingRatio = 600;

constexpr int kScanHiSize = 31, scanMiddle = kScanHiSize / 2;
constexpr float kScanHiFreqStep = 1.005f;

constexpr float lowestA = 55;  // Hz
constexpr int lowestANote = 33;

/// The best position found from `position` on, in strides that turn round and shrink whenever it
/// goes downhill. None when the way leads below `first` or to `end`.
template <class Height>
std::optional<int> climb(int position, int first, int end, Height heightAt) {
    int best = position, stride = 4;
    float bestHeight = 0, previous = 0;
    while (position >= first && position < end) {
        const float height = heightAt(position);
        if (height > bestHeight) {
            best = position;
            bestHeight = height;
        }
        if (height < previous) stride = -stride >> 1;  // 4, -2, 1, -1, 0
        if (stride == 0) return best;
        position += stride;
        previous = height;
    }
    return std::nullopt;
}

/// Where the top lies between three neighbours, from the middle one: a parabola through their logarithms.
float topBetween(float before, float middle, float after) {
    const float lower = std::min(before, after);
    const float floor = lower - lower / 32;
    const float a = std::log10(before - floor), b = std::log10(middle - floor), c = std::log10(after - floor);
    return (c - a) / (2 * (2 * b - a - c));
}

}  // namespace

PitchDsp::PitchDsp(double sampleRate, float minPitch, float maxPitch, float detectLevelThreshold)
    : minPitch_(minPitch),
      maxPitch_(maxPitch),
      detectLevelThreshold_(detectLevelThreshold),
      longestPeriod_(int(std::lround(sampleRate / minPitch))) {
    const long count = std::lround(std::log2(maxPitch / minPitch) * kCourseOctaveSteps) + 3;
    for (int i = 0; i < count; ++i) {
        const double pitch = maxPitch * std::exp2(double(1 - i) / kCourseOctaveSteps);
        candidates_.push_back({float(pitch), float(sampleRate / pitch)});
    }
    ratios_.resize(candidates_.size());
}

float PitchDsp::DetectPitch(std::span<const float> samplesLo, std::span<const float> samplesHi,
                            int numSamples) {
    if (!LevelIsAbove(samplesLo.first(numSamples), detectLevelThreshold_) &&
        !LevelIsAbove(samplesHi.first(numSamples), detectLevelThreshold_))
        return 0;
    std::ranges::fill(ratios_, 0);
    const float* samples = samplesHi.data();
    for (int index = 0; index < candidateCount(); index += semitone) {
        if (index >= firstOfLowBand && index < firstOfLowBand + semitone) {
            samples = samplesLo.data();
            // What is known around here is of the other band.
            const int end = std::min(firstOfLowBand + climbReach + 1, candidateCount());
            std::fill(ratios_.begin() + firstOfLowBand - climbReach, ratios_.begin() + end, 0);
        }
        if (const float pitch = pitchNear(samples, index); pitch > 0) return pitch;
    }
    previousIndex_ = 0;
    return 0;
}

float PitchDsp::pitchNear(const float* samples, int index) {
    const int length = std::min(longestPeriod_, 2 * int(candidates_[index].period));
    const Comparison glance{samples, length, std::max(length / 10, 1)};
    if (ratio(glance, index) <= promisingRatio) return 0;

    const Comparison look{samples, length, std::clamp(index * 5 / candidateCount(), 1, 5)};
    const int first = std::max(index - climbReach, 0),
              end = std::min(index + climbReach, candidateCount() - 1);
    const auto best = climb(index, first, end, [&](int at) { return cachedRatio(look, at); });
    if (!best || !isSharpPeak(look, *best)) return 0;

    const float pitch = finePitch(samples, *best);
    if (pitch > 0) previousIndex_ = *best;
    return pitch;
}

bool PitchDsp::isSharpPeak(const Comparison& comparison, int index) {
    const float peak = cachedRatio(comparison, index);
    if (peak <= convincingRatio || index <= shoulder || index + shoulder >= candidateCount() - 1)
        return false;
    const float shoulders =
        cachedRatio(comparison, index - shoulder) + cachedRatio(comparison, index + shoulder);
    // A note that goes on is believed more readily than a new one.
    const bool goesOn = previousIndex_ > 0 && std::abs(previousIndex_ - index) < 10;
    return 2 * peak / shoulders > (goesOn ? 1.2f : 1.5f);
}

/// How loud the sound is against how much it differs from itself one period later, in per cent.
float PitchDsp::ratio(const Comparison& comparison, int index) const {
    const float period = candidates_[index].period;
    const float fraction = period - float(int(period));
    const float* later = comparison.samples + int(period);
    float difference = 0.01f, amount = 0;
    for (int i = 0; i < comparison.length; i += comparison.step) {
        const float now = comparison.samples[i], then = InterpolateLinear(later[i], later[i + 1], fraction);
        difference += std::abs(now - then);
        amount += std::abs(now) + std::abs(then);
    }
    return amount / difference * 100;
}

float PitchDsp::cachedRatio(const Comparison& comparison, int index) {
    if (ratios_[index] == 0) ratios_[index] = ratio(comparison, index);
    return ratios_[index];
}

/// Climbs again, in steps of half a per cent around the candidate and over a longer stretch of sound.
float PitchDsp::finePitch(const float* samples, int index) const {
    const Candidate& candidate = candidates_[index];
    const auto factorAt = [](double position) { return std::pow(kScanHiFreqStep, position - scanMiddle); };
    std::array<float, kScanHiSize> heights{};
    const auto best = climb(scanMiddle, 0, kScanHiSize, [&](int at) {
        if (heights[at] == 0) heights[at] = similarity(samples, float(candidate.period / factorAt(at)));
        return heights[at];
    });
    if (!best || *best == 0 || *best == kScanHiSize - 1) return 0;
    // Not a number where the climb went on to a lesser peak and never saw this one's sides.
    const float top = topBetween(heights[*best - 1], heights[*best], heights[*best + 1]);
    return std::isfinite(top) ? float(candidate.pitch * factorAt(double(*best) + top)) : 0;
}

/// One over the mean difference between the sound and itself one period later.
float PitchDsp::similarity(const float* samples, float period) const {
    const float fraction = period - float(int(period));
    const float* later = samples + int(period);
    float difference = 0.001f;
    for (int i = 0; i < longestPeriod_; ++i)
        difference += std::abs(
            samples[i] - InterpolateHermite(later[i - 1], later[i], later[i + 1], later[i + 2], fraction));
    return float(longestPeriod_) / difference;
}

float PitchDsp::MidiNoteToPitch(float note) const {
    const float pitch = lowestA * std::exp2((note - lowestANote) / 12);
    return note < lowestANote || pitch > maxPitch_ ? 0 : pitch;
}

float PitchDsp::PitchToMidiNote(float pitch) {
    return pitch < 20 ? 0 : float(lowestANote + 12 * std::log2(double(pitch) / lowestA));
}

PitchDsp::Note PitchDsp::NearestMidiNote(float pitch) {
    const float exact = PitchToMidiNote(pitch);
    const int note = int(exact + 0.5f);
    return {note, int((float(note) - exact) * 100)};
}

std::optional<std::string> PitchDsp::GetNoteName(int note, bool sharps, bool showOctave) {
    constexpr std::array withSharps{"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    constexpr std::array withFlats{"C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"};
    if (note < kMinMidiNote || note > kMaxMidiNote) return std::nullopt;
    const std::string name = (sharps ? withSharps : withFlats)[note % 12];
    return showOctave ? name + " " + std::to_string(note / 12 - 1) : name;
}

bool PitchDsp::LevelIsAbove(std::span<const float> samples, float level) {
    return std::ranges::any_of(samples, [level](float sample) { return std::abs(sample) >= level; });
}

float PitchDsp::InterpolateHermite(float y0, float y1, float y2, float y3, float t) {
    const float c = (y2 - y0) / 2;
    const float a = 1.5f * (y1 - y2) + (y3 - y0) / 2;
    const float b = (y0 - y1) + c - a;
    return ((a * t + b) * t + c) * t + y1;
}

void PitchDsp::CreateSineWave(std::span<float> buffer, double sampleRate, double frequency, float amplitude,
                              double& phase) {
    constexpr double turn = 2 * std::numbers::pi;
    for (float& sample : buffer) {
        sample = float(std::sin(phase)) * amplitude;
        phase = std::remainder(phase + turn * frequency / sampleRate, turn);
    }
}

}  // namespace Kelvaro::Pitch
