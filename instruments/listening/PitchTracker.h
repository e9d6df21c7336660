#pragma once

#include <cmath>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Event.h"
#include "instruments/listening/CircularBuffer.h"
#include "instruments/listening/IIRFilter.h"
#include "instruments/listening/PitchDsp.h"
#include "instruments/listening/PitchRecord.h"

namespace Kelvaro::Pitch {

/// Turns a stream of samples into pitch records, 120 a second. Each looks at a block of 45 ms, and
/// has a pitch when two windows of the block, 5 ms apart, agree on one.
///
/// One thread uses it at a time. The setters allocate; processing doesn't, as long as the history is
/// off or has a size.
class PitchTracker {
public:
    using PitchRecord = Pitch::PitchRecord;

    static constexpr float MinDetectFrequency = 50, MaxDetectFrequency = 1600;  // Hz
    /// From one candidate to the next.
    static double FrequencyStep() { return std::exp2(1. / PitchDsp::kCourseOctaveSteps); }

    /// For every block, with or without a pitch, from inside `ProcessBuffer`.
    engine::Event<const PitchRecord&> PitchDetected;

    /// It hears nothing until it has a rate that can carry its highest pitch.
    double SampleRate() const { return sampleRate_; }
    void SetSampleRate(double hertz);
    /// Sound that stays below this, 0.0001 to 1, has no pitch.
    void SetDetectLevelThreshold(float level);
    int PitchRecordsPerSecond() const { return recordsPerSecond_; }
    /// 1 to 100.
    void SetPitchRecordsPerSecond(int count);

    /// Whether it keeps a history.
    bool RecordPitchRecords() const { return keepsHistory_; }
    void SetRecordPitchRecords(bool keepsHistory);
    /// 0: without a limit.
    int PitchRecordHistorySize() const { return historySize_; }
    void SetPitchRecordHistorySize(int size);
    /// The oldest first.
    const std::vector<PitchRecord>& PitchRecords() const { return history_; }

    PitchRecord CurrentPitchRecord() const { return currentRecord_; }
    /// Where the next block begins.
    std::int64_t CurrentPitchSamplePosition() const { return blockPosition_; }
    /// From the beginning of one block to that of the next.
    int SamplesPerPitchBlock() const { return samplesPerBlock_; }
    /// From the beginning of a block to its middle.
    int DetectSampleOffset() const { return (windowSize_ + overlap_) / 2; }

    /// Forgets all that it has heard, and counts from 0 again.
    void Reset();
    /// `now` is the date of the records that these samples complete.
    void ProcessBuffer(std::span<const float> samples, engine::DateTime now = {});

private:
    /// The sound in one form: its last second, and room for the block in work.
    struct Band {
        CircularBuffer<float> heard;
        std::vector<float> block;
    };

    void setUp();
    void takeIn(std::span<const float> chunk);
    bool readBlock();
    float detectPitch();
    void addRecord(float pitch, engine::DateTime now);
    std::array<Band*, 3> bands() { return {&low_, &high_, &raw_}; }

    double sampleRate_ = 0;
    float detectLevelThreshold_ = 0.01f;
    int recordsPerSecond_ = 120;
    bool keepsHistory_ = false;
    int historySize_ = 0;

    std::optional<PitchDsp> dsp_;
    IIRFilter rumbleFilter_, lowBandFilter_, highBandFilter_;
    Band low_, high_, raw_;
    int windowSize_ = 0, overlap_ = 0, samplesPerBlock_ = 0;  // samples

    int blockIndex_ = 0;
    std::int64_t blockPosition_ = 0;
    PitchRecord currentRecord_;
    std::vector<PitchRecord> history_;
};

}  // namespace Kelvaro::Pitch
