/*
 * Turns text into a clip of one channel with the flite library. The text is brought down to ASCII
 * and spoken, the quiet ends are cut off, and the rest is scaled to an even level. One voice is
 * made at the first call and shared by all later ones. When flite gives no wave, the clip is
 * empty.
 */
#include "engine/audio/SpeakingVoice.h"

#include <flite/flite.h>
#include <glib.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <mutex>
#include <span>

extern "C" cst_voice* register_cmu_us_slt(const char* folder);

namespace engine {

namespace {

constexpr int rate = 16000;  // samples a second

cst_voice& voice() {
    static cst_voice* made = [] {
        flite_init();
        return register_cmu_us_slt(nullptr);
    }();
    return *made;
}

/// Without what comes before and after the speech.
std::span<const short> trimmed(std::span<const short> samples) {
    constexpr int silence = 200;
    const auto isLoud = [](short sample) { return std::abs(sample) > silence; };
    const auto first = std::ranges::find_if(samples, isLoud);
    // `base` gives the position just behind the last loud sample: 0, 300, 0, -500, 0 becomes 300,
    // 0, -500. If all are quiet, `last` is the start and nothing is left.
    const auto last = std::find_if(samples.rbegin(), samples.rend(), isLoud).base();
    return first < last ? std::span(first, last) : std::span<const short>();
}

/// Of the loudest tenth of a second.
float loudness(const std::vector<float>& samples) {
    constexpr std::size_t window = rate / 10;
    float power = 0, most = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        power += samples[i] * samples[i];
        // Takes out the sample that has left the window of 1600. A shorter clip is still divided
        // by 1600, and so counts as quieter.
        if (i >= window) power -= samples[i - window] * samples[i - window];
        most = std::max(most, power / window);
    }
    return std::sqrt(most);
}

void adjustLevel(std::vector<float>& samples) {
    constexpr float wantedLoudness = 0.17f, highestPeak = 0.8f;
    if (samples.empty()) return;
    const float peak = std::ranges::max(samples, {}, [](float sample) { return std::abs(sample); });
    // The smaller gain wins: a loudness of 0.1 and a peak of 0.5 allow 1.7 and 1.6, so it is 1.6.
    // Neither divisor is zero, as `trimmed` leaves a loud sample in whatever isn't empty.
    const float gain = std::min(wantedLoudness / loudness(samples), highestPeak / std::abs(peak));
    for (float& sample : samples) sample *= gain;
}

}  // namespace

std::shared_ptr<AudioClip> speak(const std::string& text, const std::string& clipName) {
    constexpr float wordStretch = 1, sentenceStretch = 1.25f;
    // It knows no other letters.
    const std::unique_ptr<char, decltype(&g_free)> plain(g_str_to_ascii(text.c_str(), "C"), g_free);
    static std::mutex oneAtATime;
    // Held until the clip is made, since the stretch is set on the shared voice and must not
    // change while it speaks.
    const std::lock_guard lock(oneAtATime);
    const bool isSentence = text.find(' ') != text.npos;
    feat_set_float(voice().features, "duration_stretch", isSentence ? sentenceStretch : wordStretch);
    const std::unique_ptr<cst_wave, decltype(&delete_wave)> wave(flite_text_to_wave(plain.get(), &voice()),
                                                                 delete_wave);
    std::vector<float> samples;
    if (wave)
        for (const short sample : trimmed({wave->samples, std::size_t(wave->num_samples)}))
            samples.push_back(float(sample) / 32768);
    adjustLevel(samples);
    return std::make_shared<AudioClip>(clipName, /*channels=*/1, rate, std::move(samples));
}

}  // namespace engine
