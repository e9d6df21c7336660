/*
 * Designs recursive filters and runs samples through them. Each setter ends in `Design`, which
 * places poles and zeros in the z-plane, multiplies them out into coefficients, scales these to a
 * maximum of 0 dB and clears the history. Low-pass poles are the base of every type: a high-pass
 * mirrors them and a band-pass splits each into two. `filter` then combines the coefficients with
 * the latest inputs and outputs, so buffers of one sound have to come in order.
 */
#include "instruments/listening/IIRFilter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Kelvaro::Pitch {

namespace {

using Complex = std::complex<double>;
using std::numbers::pi;

// `filter` looks back as many samples as the order, so this has to stay below `historySize`.
constexpr int highestOrder = 16;

/// The polynomial with these roots, highest power first. Complex roots come in conjugate pairs.
std::vector<double> multiplyOut(const std::vector<Complex>& roots) {
    std::vector<Complex> product{1};
    for (const Complex& root : roots) {
        product.emplace_back();
        // Runs downwards so that `product[i - 1]` is still the old value. The roots 1 and -1 give
        // {1, -1} and then {1, 0, -1}, which is z² - 1.
        for (std::size_t i = product.size() - 1; i > 0; --i) product[i] -= root * product[i - 1];
    }
    std::vector<double> coefficients;
    // The imaginary parts of conjugate pairs cancel out, but for rounding.
    for (const Complex& coefficient : product) coefficients.push_back(coefficient.real());
    return coefficients;
}

double powerAt(const std::vector<double>& coefficients, double angle) {
    const Complex z = std::polar(1., angle);
    Complex sum;
    for (double coefficient : coefficients) sum = sum * z + coefficient;
    // The squared magnitude, which is why `FilterGain` takes 10 and not 20 times the logarithm.
    return std::norm(sum);
}

}  // namespace

void IIRFilter::SetOrder(int order) {
    // -3 becomes 3, 0 becomes 1 and 20 becomes 16. Clamping first keeps `abs` away from the lowest
    // int, which has no positive counterpart.
    order = std::max(1, std::abs(std::clamp(order, -highestOrder, highestOrder)));
    // Only this call rounds up, 3 to 4 for example, so the type BP has to be set before an odd
    // order.
    change(order_, filterType_ == FilterType::BP ? order + order % 2 : order);
}

bool IIRFilter::FilterValid() const {
    if (order_ < 1 || sampleRate_ <= 0 || protoType_ == ProtoType::None) return false;
    if (protoType_ == ProtoType::Chebyshev && ripple_ <= 0) return false;
    if (filterType_ == FilterType::LP) return freqHigh_ > 0;
    if (filterType_ == FilterType::HP) return freqLow_ > 0;
    return filterType_ == FilterType::BP && freqLow_ > 0 && freqHigh_ > freqLow_ && order_ % 2 == 0;
}

void IIRFilter::Design() {
    if (!FilterValid()) return;
    // A zero at 1 blocks 0 Hz and one at -1 blocks half the sample rate. A high-pass keeps them
    // all at 1, a low-pass moves them all to -1, and a band-pass has half of them at each end.
    Roots poles, zeros(std::size_t(order_), 1.);
    if (filterType_ == FilterType::LP) {
        poles = lowPassPoles(order_, freqHigh_);
        std::ranges::fill(zeros, -1.);
    } else if (filterType_ == FilterType::HP) {
        // A low-pass in the mirror.
        poles = lowPassPoles(order_, sampleRate_ / 2. - freqLow_);
        // Changing the sign turns a pole by half a circle, so a frequency f becomes half the
        // sample rate minus f. At 44100 Hz a corner of 1000 is designed as 21050 and lands on 1000
        // again.
        for (Complex& pole : poles) pole = -pole;
    } else {
        poles = bandPassPoles();
        std::fill_n(zeros.begin(), order_ / 2, -1.);
    }
    feedForward_ = multiplyOut(zeros);
    feedBack_ = multiplyOut(poles);
    // Called for its scaling alone; the gains aren't needed here.
    FilterGain(1000);
    Reset();
}

/// The prototype's poles lie on half a circle or half an ellipse; the bilinear transform brings them
/// into the z-plane.
IIRFilter::Roots IIRFilter::lowPassPoles(int count, double corner) const {
    // The bilinear transform bends the frequency axis. The tangent bends the corner the other way
    // beforehand, so that it ends up where it was asked for; at a quarter of the sample rate it is
    // 1.
    const double warped = std::tan(pi * corner / sampleRate_);
    double width = 1, height = 1;
    if (protoType_ == ProtoType::Chebyshev) {
        // Two poles and 3 dB of ripple give a spread of about 0.44, so a width of 0.46 and a
        // height of 1.10. No ripple would divide by zero, which `FilterValid` rules out.
        const double spread = std::asinh(1 / std::sqrt(std::pow(10, ripple_ / 10.) - 1)) / count;
        width = std::sinh(spread);
        height = std::cosh(spread);
    }
    Roots poles;
    for (int i = 0; i < count; ++i) {
        // For two poles these are 135 and 225 degrees. All angles lie in the left half, which the
        // transform maps inside the unit circle, and there a filter is stable.
        const double angle = pi * (count + 1 + 2 * i) / (2 * count);
        const Complex s = warped * Complex(width * std::cos(angle), height * std::sin(angle));
        poles.push_back((1. + s) / (1. - s));
    }
    return poles;
}

/// Each pole of a low-pass as wide as the band becomes two around the band's middle.
IIRFilter::Roots IIRFilter::bandPassPoles() const {
    const double bandWidth = freqHigh_ - freqLow_;
    const double middle =
        std::cos(pi * (freqLow_ + freqHigh_) / sampleRate_) / std::cos(pi * bandWidth / sampleRate_);
    Roots poles;
    for (const Complex& pole : lowPassPoles(order_ / 2, bandWidth)) {
        // The two new poles solve z² - middle · (1 + pole) · z + pole = 0.
        const Complex centre = middle / 2 * (1. + pole);
        const Complex apart = std::sqrt(centre * centre - pole);
        poles.insert(poles.end(), {centre + apart, centre - apart});
    }
    return poles;
}

std::vector<float> IIRFilter::FilterGain(int points) {
    constexpr double edge = pi / 10000;  // at the very ends there may be a zero
    std::vector<float> gains;
    float greatest = -100;
    for (int i = 0; i < points; ++i) {
        const double angle = i == 0 ? edge : i == points - 1 ? pi - edge : pi * i / (points - 1);
        gains.push_back(float(10 * std::log10(powerAt(feedForward_, angle) / powerAt(feedBack_, angle))));
        greatest = std::max(greatest, gains.back());
    }
    for (float& gain : gains) gain -= greatest;
    // Only this side is scaled. `feedBack_[0]` has to stay 1, as `filter` never divides by it.
    for (double& coefficient : feedForward_) coefficient *= std::pow(10, -greatest / 20.);
    return gains;
}

void IIRFilter::Reset(double value) {
    historyIndex_ = 0;
    inHistory_.fill(value);
    // A low-pass lets a constant through, so its past output is that value too. The other types
    // block 0 Hz and have put out nothing.
    outHistory_.fill(filterType_ == FilterType::LP ? value : 0);
}

inline double IIRFilter::filter(double sample) {
    // The oldest first: then little has to wait for the result of the sample before.
    double result = feedForward_[0] * sample;
    for (auto delay = unsigned(feedBack_.size()) - 1; delay > 0; --delay) {
        // The subtraction may wrap below zero: 0 - 1 is the largest unsigned number, and modulo 32
        // that is 31, the slot before. This works because `historySize` is a power of two.
        const unsigned then = (historyIndex_ - delay) % historySize;
        result += feedForward_[delay] * inHistory_[then] - feedBack_[delay] * outHistory_[then];
    }
    const unsigned now = historyIndex_++ % historySize;
    inHistory_[now] = sample;
    return outHistory_[now] = result;
}

float IIRFilter::FilterSample(float sample) { return float(filter(sample)); }

void IIRFilter::FilterBuffer(std::span<const float> from, std::span<float> to) {
    // In silence the numbers would get so small that the processor takes far longer over them.
    const double antiDenormal = invertDenormal_ ? -1e-15 : 1e-15;
    // The sign changes with each buffer, so that the tiny offset doesn't add up in one direction.
    invertDenormal_ = !invertDenormal_;
    for (std::size_t i = 0; i < from.size(); ++i) to[i] = float(filter(from[i] + antiDenormal));
}

}  // namespace Kelvaro::Pitch
