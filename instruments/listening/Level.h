#pragma once

#include <algorithm>
#include <cmath>
#include <span>

namespace Kelvaro {

/// The largest sample, up or down.
inline float peakOf(std::span<const float> samples) {
    float peak = 0;
    for (float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

/// Of a peak in 16 bits: 0 at full scale, minus infinity in silence.
inline double decibelsOf(double peak) { return 20 * std::log10(peak / 32768); }

}  // namespace Kelvaro
