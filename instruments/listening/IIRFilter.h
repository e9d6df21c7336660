#pragma once

#include <array>
#include <complex>
#include <span>
#include <vector>

namespace Kelvaro::Pitch {

/// A recursive filter, designed from an analogue prototype. Each setter designs it anew and clears
/// what it remembers; while the settings don't make a filter, the last design stays.
class IIRFilter {
public:
    enum class ProtoType { None, Butterworth, Chebyshev };
    enum class FilterType { None, LP, HP, BP };

    ProtoType Proto() const { return protoType_; }
    void SetProto(ProtoType protoType) { change(protoType_, protoType); }
    FilterType Type() const { return filterType_; }
    void SetType(FilterType filterType) { change(filterType_, filterType); }
    /// 1 to 16, and even for a band-pass.
    int Order() const { return order_; }
    void SetOrder(int order);
    /// In Hz: the corner of a high-pass, the lower limit of a band-pass.
    float FreqLow() const { return freqLow_; }
    void SetFreqLow(float hertz) { change(freqLow_, hertz); }
    /// In Hz: the corner of a low-pass, the upper limit of a band-pass.
    float FreqHigh() const { return freqHigh_; }
    void SetFreqHigh(float hertz) { change(freqHigh_, hertz); }
    /// In dB, within the band that passes. Chebyshev needs some; Butterworth has none.
    float Ripple() const { return ripple_; }
    void SetRipple(float decibels) { change(ripple_, decibels); }
    float SampleRate() const { return sampleRate_; }
    void SetSampleRate(float hertz) { change(sampleRate_, hertz); }

    bool FilterValid() const;
    /// As if the input had been `value` for ever.
    void Reset(double value = 0);

    // A filter that was never designed gives silence.

    float FilterSample(float sample);
    /// `to` is at least as long as `from`, and may be the same.
    void FilterBuffer(std::span<const float> from, std::span<float> to);
    /// The response from 0 Hz to half the sample rate, in dB below its maximum; scales the filter so
    /// that the maximum is 0 dB.
    std::vector<float> FilterGain(int points);

private:
    using Roots = std::vector<std::complex<double>>;
    static constexpr unsigned historySize = 32;

    template <class T>
    void change(T& setting, T value) {
        setting = value;
        Design();
    }
    void Design();
    Roots lowPassPoles(int count, double corner) const;
    Roots bandPassPoles() const;
    double filter(double sample);

    ProtoType protoType_ = ProtoType::None;
    FilterType filterType_ = FilterType::None;
    int order_ = 0;
    float freqLow_ = 0, freqHigh_ = 0, ripple_ = 0, sampleRate_ = 0;

    std::vector<double> feedForward_{0}, feedBack_{1};  // by delay in samples
    std::array<double, historySize> inHistory_{}, outHistory_{};
    unsigned historyIndex_ = 0;  // only counts up; a history wraps it
    bool invertDenormal_ = false;
};

}  // namespace Kelvaro::Pitch
