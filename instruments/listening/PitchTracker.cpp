/*
 * Sound comes in by chunks, is filtered into a low and a high band, and goes with the raw samples
 * into three rings that share one count of positions. Once all three can give the block at
 * `blockPosition_`, two windows of it are searched, a record goes out, and the position moves on
 * by one step. Without `dsp_` incoming sound is ignored; `setUp` makes it, together with the
 * filters and rings, so changing a setting that calls `setUp` drops the sound heard so far.
 */
#include "instruments/listening/PitchTracker.h"

#include <algorithm>
#include <utility>

#include "instruments/listening/Level.h"

namespace Kelvaro::Pitch {

namespace {

constexpr float windowSeconds = 0.04f, overlapSeconds = 0.005f;
constexpr float mostDisagreement = 0.05f;  // between the pitches of the two windows

IIRFilter butterworth(IIRFilter::FilterType type, float corner, double sampleRate) {
    IIRFilter filter;
    filter.SetProto(IIRFilter::ProtoType::Butterworth);
    filter.SetType(type);
    filter.SetOrder(5);
    if (type == IIRFilter::FilterType::HP)
        filter.SetFreqLow(corner);
    else
        filter.SetFreqHigh(corner);
    filter.SetSampleRate(float(sampleRate));
    return filter;
}

}  // namespace

void PitchTracker::SetSampleRate(double hertz) {
    // The same rate again changes nothing, so the filters and rings keep their sound.
    if (std::exchange(sampleRate_, hertz) != hertz) setUp();
}

void PitchTracker::SetDetectLevelThreshold(float level) {
    level = std::clamp(level, 0.0001f, 1.f);
    if (std::exchange(detectLevelThreshold_, level) != level) setUp();
}

void PitchTracker::SetPitchRecordsPerSecond(int count) {
    recordsPerSecond_ = std::clamp(count, 1, 100);
    setUp();
}

void PitchTracker::SetRecordPitchRecords(bool keepsHistory) {
    keepsHistory_ = keepsHistory;
    if (!keepsHistory) history_.clear();
}

void PitchTracker::SetPitchRecordHistorySize(int size) {
    historySize_ = std::max(size, 0);
    history_.reserve(std::size_t(historySize_));
}

void PitchTracker::setUp() {
    // Goes first, so that a rate below 3200 Hz leaves no detector and `ProcessBuffer` does
    // nothing.
    dsp_.reset();
    if (sampleRate_ < 2 * MaxDetectFrequency) return;
    dsp_.emplace(sampleRate_, MinDetectFrequency, MaxDetectFrequency, detectLevelThreshold_);
    rumbleFilter_ = butterworth(IIRFilter::FilterType::HP, 45, sampleRate_);
    lowBandFilter_ = butterworth(IIRFilter::FilterType::LP, 280, sampleRate_);
    highBandFilter_ = butterworth(IIRFilter::FilterType::LP, 1500, sampleRate_);
    // At 48000 Hz this gives 1935 and an overlap of 239, as the float constants lie a hair below
    // 0.04 and 0.005 and the products are cut off. A block is then 2174 samples, and at 120
    // records a second the next begins 400 later.
    windowSize_ = int(sampleRate_ * windowSeconds) + 16;
    overlap_ = int(sampleRate_ * overlapSeconds);
    samplesPerBlock_ = int(std::nearbyint(sampleRate_ / recordsPerSecond_));
    for (Band* band : bands()) {
        band->heard = CircularBuffer<float>(std::size_t(std::lround(sampleRate_)) + 10000);
        // `setUp` leaves the block count and position alone, so the new rings are told where
        // `readBlock` will go on.
        band->heard.Reset(blockPosition_);
        band->block.assign(std::size_t(windowSize_ + overlap_), 0);
    }
}

void PitchTracker::Reset() {
    blockIndex_ = 0;
    blockPosition_ = 0;
    history_.clear();
    for (IIRFilter* filter : {&rumbleFilter_, &lowBandFilter_, &highBandFilter_}) filter->Reset();
    for (Band* band : bands()) band->heard.Reset();
}

void PitchTracker::ProcessBuffer(std::span<const float> samples, engine::DateTime now) {
    while (dsp_ && !samples.empty()) {
        // `takeIn` uses the blocks as its work space, so a chunk can't be longer than one.
        const std::size_t count = std::min(samples.size(), raw_.block.size());
        takeIn(samples.first(count));
        samples = samples.subspan(count);
        while (readBlock()) {
            addRecord(detectPitch(), now);
            // Moves only after the event, so a listener still sees where the block it is told of
            // begins.
            blockPosition_ += samplesPerBlock_;
            ++blockIndex_;
        }
    }
}

void PitchTracker::takeIn(std::span<const float> chunk) {
    const auto low = std::span(low_.block).first(chunk.size());
    const auto high = std::span(high_.block).first(chunk.size());
    rumbleFilter_.FilterBuffer(chunk, high);  // both bands begin with this
    // Must come before the high band, which is filtered in place and overwrites the sound that
    // both need.
    lowBandFilter_.FilterBuffer(high, low);
    highBandFilter_.FilterBuffer(high, high);
    low_.heard.WriteBuffer(low);
    high_.heard.WriteBuffer(high);
    raw_.heard.WriteBuffer(chunk);
}

bool PitchTracker::readBlock() {
    return std::ranges::all_of(
        bands(), [this](Band* band) { return band->heard.ReadBuffer(band->block, blockPosition_); });
}

/// Leaves the window that it looked at last at the beginning of the blocks.
float PitchTracker::detectPitch() {
    const float first = dsp_->DetectPitch(low_.block, high_.block, windowSize_);
    if (first == 0) return 0;
    // The raw block moves too, so that the peak in the record belongs to the same window as the
    // last search.
    for (Band* band : bands())
        std::copy(band->block.begin() + overlap_, band->block.end(), band->block.begin());
    const float second = dsp_->DetectPitch(low_.block, high_.block, windowSize_);
    if (second == 0) return 0;
    const auto [lower, higher] = std::minmax(first, second);
    // 100 and 104 Hz differ by 0.04 and give 102; 100 and 106 give 0. Neither is 0 here, so the
    // division holds.
    return higher / lower - 1 < mostDisagreement ? (first + second) / 2 : 0;
}

void PitchTracker::addRecord(float pitch, engine::DateTime now) {
    const auto [note, cents] = PitchDsp::NearestMidiNote(pitch);
    const float peak = peakOf(std::span(raw_.block).first(std::size_t(windowSize_)));
    // The peak is cut to whole 16-bit steps, so anything below 1/32768 counts as silence.
    currentRecord_ = {.RecordIndex = blockIndex_,
                      .Pitch = pitch,
                      .MidiNote = note,
                      .MidiCents = cents,
                      .RecordDateTime = now,
                      .EstimatedRawVolume = float(decibelsOf(std::trunc(peak * 32768)))};
    if (keepsHistory_) {
        // Makes room before adding, so that a history within its size doesn't outgrow what was
        // reserved.
        if (historySize_ > 0 && std::ssize(history_) >= historySize_) history_.erase(history_.begin());
        history_.push_back(currentRecord_);
    }
    PitchDetected(currentRecord_);
}

}  // namespace Kelvaro::Pitch
