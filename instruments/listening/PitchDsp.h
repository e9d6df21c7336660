#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Kelvaro::Pitch {

/// Finds the fundamental of a block of sound by comparing it with itself one period later. It
/// glances at one candidate a semitone, from the highest down, climbs to the best match near a
/// promising one, and measures the first sharp match closely.
class PitchDsp {
public:
    static constexpr int kCourseOctaveSteps = 96;  // candidates in an octave
    static constexpr int kMinMidiNote = 21, kMaxMidiNote = 108;

    struct Note {
        int note = 0;   // the nearest MIDI note; 0: none
        int cents = 0;  // how far that lies above the pitch
    };

    /// Pitches in Hz. Blocks that stay below the threshold aren't searched.
    PitchDsp(double sampleRate, float minPitch, float maxPitch, float detectLevelThreshold);

    /// In Hz; 0 when there is none. The two bands are the same sound, low-passed near 280 and 1500 Hz.
    /// Their level is that of the first `numSamples`; each holds at least 2.1 periods of the lowest pitch.
    float DetectPitch(std::span<const float> samplesLo, std::span<const float> samplesHi, int numSamples);

    float MinPitch() const { return minPitch_; }
    float MaxPitch() const { return maxPitch_; }
    /// The notes that lie safely within those.
    int MinNote() const { return NearestMidiNote(minPitch_).note + 2; }
    int MaxNote() const { return NearestMidiNote(maxPitch_).note - 2; }
    /// 0 below 55 Hz and above the highest pitch.
    float MidiNoteToPitch(float note) const;

    /// With its fraction; 0 below 20 Hz.
    static float PitchToMidiNote(float pitch);
    static Note NearestMidiNote(float pitch);
    /// "C# 4", "Db"; none for what a piano doesn't have.
    static std::optional<std::string> GetNoteName(int note, bool sharps, bool showOctave);

    static bool LevelIsAbove(std::span<const float> samples, float level);
    /// Between `y1` and `y2`, on a curve through all four.
    static float InterpolateHermite(float y0, float y1, float y2, float y3, float t);
    static float InterpolateLinear(float y0, float y1, float t) { return y1 * t + (1 - t) * y0; }
    /// `phase` goes on from one call to the next.
    static void CreateSineWave(std::span<float> buffer, double sampleRate, double frequency, float amplitude,
                               double& phase);

private:
    struct Candidate {
        float pitch;   // Hz
        float period;  // samples
    };
    /// Which samples of a band are compared.
    struct Comparison {
        const float* samples;
        int length, step;
    };

    float pitchNear(const float* samples, int index);
    bool isSharpPeak(const Comparison& comparison, int index);
    float ratio(const Comparison& comparison, int index) const;
    float cachedRatio(const Comparison& comparison, int index);
    float finePitch(const float* samples, int index) const;
    float similarity(const float* samples, float period) const;
    int candidateCount() const { return int(candidates_.size()); }

    float minPitch_, maxPitch_, detectLevelThreshold_;
    int longestPeriod_;                  // samples
    std::vector<Candidate> candidates_;  // the highest first
    std::vector<float> ratios_;          // by candidate, within one search; 0: not known yet
    int previousIndex_ = 0;              // the candidate found in the block before; 0: none
};

}  // namespace Kelvaro::Pitch
