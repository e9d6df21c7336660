#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Log.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

constexpr int rate = Mixer::rate;

/// A steady tone. Its loudest sample is 0.5.
std::shared_ptr<AudioClip> tone(double hertz, double seconds, int clipRate = rate) {
    std::vector<float> samples(std::size_t(std::lround(seconds * clipRate)));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = float(0.5 * std::sin(2 * std::numbers::pi * hertz * double(i) / clipRate));
    return std::make_shared<AudioClip>("tone", 1, clipRate, samples);
}

/// What was heard in the last seconds, measured on the left.
struct Heard {
    std::vector<float> left;

    Heard(Stage& stage, double seconds) {
        const auto samples = stage.engine.audio.heard(seconds).samples();
        for (std::size_t i = 0; i < samples.size(); i += 2) left.push_back(samples[i]);
    }
    float peak() const {
        return std::abs(*std::max_element(left.begin(), left.end(),
                                          [](float a, float b) { return std::abs(a) < std::abs(b); }));
    }
    /// Between two neighbouring samples: above a tone's own steps it is a click.
    float greatestJump() const {
        float jump = 0;
        for (std::size_t i = 1; i < left.size(); ++i) jump = std::max(jump, std::abs(left[i] - left[i - 1]));
        return jump;
    }
    int firstSound() const {
        return int(std::find_if(left.begin(), left.end(), [](float s) { return s != 0; }) - left.begin());
    }
    int wavesBegun() const {
        int count = 0;
        for (std::size_t i = 1; i < left.size(); ++i) count += left[i - 1] < 0 && left[i] >= 0;
        return count;
    }
};

AudioSource& sourceOf(Stage& stage, std::shared_ptr<AudioClip> clip) {
    auto& source = stage.the<AudioSource>();
    source.clip = std::move(clip);
    return source;
}

}  // namespace

TEST_CASE("a sound starts on its sample, has the pitch and length of its clip, and tells its end") {
    Stage stage(R"-([{"name": "a", "AudioSource": {}}])-");
    auto& source = sourceOf(stage, tone(441, 0.5));
    int ends = 0;
    source.onEnd.connect([&] { ++ends; });
    source.playDelayed(0.1001);
    CHECK(source.isPlaying());
    stage.seconds(0.5);
    CHECK(source.time() == doctest::Approx(0.3999).epsilon(0.001));
    CHECK(ends == 0);
    stage.seconds(0.5);
    CHECK(ends == 1);
    CHECK_FALSE(source.isPlaying());

    const Heard heard(stage, 1);
    CHECK(heard.firstSound() == 4410 + 4 + 1);  // the first sample of a sine is 0
    CHECK(heard.wavesBegun() == doctest::Approx(220).epsilon(0.01));
    CHECK(heard.peak() == doctest::Approx(0.5).epsilon(0.001));
    CHECK(std::all_of(heard.left.begin() + 4410 + 4 + rate / 2, heard.left.end(),
                      [](float s) { return s == 0; }));
}

TEST_CASE("a packaged sound is heard from the frame in which it is asked for") {
    Stage stage(R"-([{"name": "a", "AudioSource": {"clip": "sounds/pop.ogg", "playWhenShown": true}}])-");
    CHECK(Heard(stage, 1 / 60.).firstSound() == 0);
    CHECK(Heard(stage, 1 / 60.).peak() > 0.1);
}
