#pragma once

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <vector>

#include "engine/audio/Audio.h"

/// What was heard, both sides together, and measures of it.
struct Sound {
    static constexpr int rate = engine::Mixer::rate;

    std::vector<float> samples;

    /// The last seconds that were heard.
    explicit Sound(double seconds) {
        const auto stereo = engine::audio().heard(seconds).samples();
        for (std::size_t i = 0; i < stereo.size(); i += 2) samples.push_back((stereo[i] + stereo[i + 1]) / 2);
    }
    float peak() const { return std::max(std::ranges::max(samples), -std::ranges::min(samples)); }
    double decibels() const {
        double sum = 0;
        for (float sample : samples) sum += sample * sample;
        return 10 * std::log10(sum / double(samples.size()));
    }
    /// The seconds at which a click rises above that share of the loudest.
    std::vector<double> onsets(float share = 0.5f) const {
        const float threshold = share * peak();
        std::vector<double> times;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            if (std::abs(samples[i]) <= threshold) continue;
            times.push_back(double(i) / rate);
            i += rate / 20;
        }
        return times;
    }
    /// How much of this note's pitch there is in a tenth of a second from then on.
    double strength(int note, double from = 0) const {
        constexpr int count = rate / 10;
        const double step = 2 * std::numbers::pi * 440 * std::exp2((note - 69) / 12.) / rate;
        std::complex<double> sum;
        for (int i = 0; i < count; ++i) {
            const double window = 1 - std::cos(2 * std::numbers::pi * i / count);
            sum += window * samples.at(std::size_t(from * rate + i)) * std::polar(1., step * i);
        }
        return std::abs(sum) / count;
    }
};
