/*
 * Tests how sounds are played, by comparing the samples that the mixer has put out with what can
 * be worked out beforehand. A Stage is built from a small scene in JSON, a computed tone or a
 * packaged sound is played on its AudioSource, and the stage is moved on by a given time. Heard
 * then fetches the last seconds of output, so it has to be made after the time it is to judge. The
 * tests towards the end need no scene and check WAV files, the clock that follows a device, and a
 * device whose sound nobody takes.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"
#include "tests/DiskMicrophone.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

// The counts below are worked out for 44100 samples a second: 0.1 s is 4410 samples, and a tone of
// 441 Hz has 100 samples to a wave.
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
    // Compares without the sign, so a trough of -0.5 counts like a crest of 0.5. On an empty list
    // max_element gives end(), so something must have been heard before this is called.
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
    // Counts the steps from below zero up to zero or above. A tone that starts out of silence has
    // no negative sample before its first wave, so 220.5 waves give 220.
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
    // 0.1001 s are 4414.41 samples, so the clip begins at index 4414 and is heard one later.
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

TEST_CASE("the sounds of a new scene are decoded before they are played") {
    Stage stage(R"-([{"name": "a", "AudioSource": {"clip": "sounds/hint.ogg"}}])-");
    stage.frames(2);
    CHECK_FALSE(stage.the<AudioSource>().clip->isReady());
    stage.engine.audio.prepare(stage.object("a"));
    stage.frames(1);
    CHECK(stage.the<AudioSource>().clip->isReady());
}

TEST_CASE("several who soften a group multiply, and each gives back no more than its own share") {
    Stage stage;
    const auto volume = [&] { return stage.engine.audio.volume(AudioGroup::Music); };
    VolumeHold microphone(AudioGroup::Music);
    microphone.set(0.4f);
    {
        // Effects is held at 0 while Music is measured: if the groups weren't kept apart, the
        // volume would be 0 and not 0.4 * 0.5 = 0.2.
        VolumeHold speech(AudioGroup::Music), effects(AudioGroup::Effects);
        effects.set(0);
        speech.set(0.5f);
        CHECK(volume() == doctest::Approx(0.2));
    }
    CHECK(volume() == 0.4f);
    // A new value replaces the hold's earlier share: the volume becomes 1, not 0.4 * 1.
    microphone.set(1);
    CHECK(volume() == 1);
}

TEST_CASE("whatever is done to a sound, nothing clicks") {
    Stage stage(R"-([{"name": "a", "AudioSource": {"loop": true}}])-");
    auto& source = sourceOf(stage, tone(441, 1));
    VolumeHold effects(AudioGroup::Effects);
    // The tone's steepest step, where it crosses zero: 0.5 * 2 * pi / 100, about 0.031. Cutting it
    // off at a crest would be a step of 0.5.
    const float ownJump = float(0.5 * 2 * std::numbers::pi * 441 / rate);
    // The order matters, since each change starts from the state that the one before it left:
    // resume needs the pause, unmute the mute, and stop comes last so that silence can be checked
    // after the loop.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"start", [&] { source.play(); }},
        {"volume", [&] { source.volume = 0.2f; }},
        {"louder", [&] { source.volume = 1; }},
        {"pause", [&] { source.pause(); }},
        {"jump while paused", [&] { source.setTime(0.1234); }},
        {"resume", [&] { source.play(); }},
        {"jump", [&] { source.setTime(0.3); }},
        {"anew", [&] { source.play(); }},
        {"mute", [&] { source.mute = true; }},
        {"unmute", [&] { source.mute = false; }},
        {"silent group", [&] { effects.set(0); }},
        {"group", [&] { effects.set(1); }},
        {"app put away", [&] { stage.engine.setFocus(false); }},
        {"app back", [&] { stage.engine.setFocus(true); }},
        {"hide and show", [&] { source.object().hide(), source.object().show(), source.play(); }},
        {"stop", [&] { source.stop(); }},
    };
    for (auto& [name, change] : changes) {
        INFO(name);
        stage.frames(7);  // not a whole number of waves
        change();
        // Shorter than the 0.25 s looked at below, so the window reaches back before the change
        // and contains the moment itself.
        stage.seconds(0.2);
        // A wave that begins in its middle rises within a millisecond.
        CHECK(Heard(stage, 0.25).greatestJump() < 2 * ownJump);
    }
    CHECK(Heard(stage, 0.1).peak() == 0);
}

TEST_CASE("a loop goes on with the very next sample, decoded whole or while it plays") {
    for (const char* path : {"sounds/star1.ogg", "sounds/start-tune.ogg"}) {
        INFO(path);
        Stage stage(R"-([{"name": "a", "AudioSource": {"loop": true}}])-");
        auto& source = sourceOf(stage, AudioClip::load(path));
        const auto samples = source.clip->samples();
        const std::int64_t count = source.clip->sampleCount(), channels = source.clip->channels();
        source.setTime(source.length() - 0.5);
        source.play();
        stage.seconds(6);
        // It began 0.5 s before the end and ran for 6 s, which is 5.5 s past the first return to
        // the start. fmod takes off further rounds: a clip of 2 s would stand at 1.5.
        CHECK(source.time() == doctest::Approx(std::fmod(5.5, source.length())).epsilon(0.001));

        const Heard heard(stage, 6);
        const std::int64_t from = std::llround((source.length() - 0.5) * rate);
        float greatestError = 0;
        // Starting in the middle of a clip fades it in, so the first 100 samples, about 2.3 ms,
        // may differ from the clip.
        for (std::size_t i = 100; i < heard.left.size(); ++i) {
            // Sample i of the output is number from + i of the clip, counted round: with count
            // 1000, from 900 and i 150 it is 50. Multiplying by channels then finds its left
            // sample. This matching one to one needs clips of the mixer's own rate.
            const float expected = samples[std::size_t((from + std::int64_t(i)) % count * channels)];
            greatestError = std::max(greatestError, std::abs(heard.left[i] - expected));
        }
        CHECK(greatestError < 0.0001f);
    }
}

TEST_CASE("speed and the clip's own rate set the pitch, and many sounds at once stay within bounds") {
    Stage stage(R"-([{"name": "a", "AudioSource": {"loop": true, "pitch": 0.5}}])-");
    // At pitch 0.5 the mixer moves on by 32000 * 0.5 / 44100, about 0.36 of a clip sample, for
    // each sample it puts out. The clip holds 1000 whole waves, so its loop has no seam that would
    // disturb the count.
    auto& source = sourceOf(stage, tone(1000, 1, 32000));
    source.play();
    stage.seconds(1);
    CHECK(Heard(stage, 1).wavesBegun() == doctest::Approx(500).epsilon(0.005));
    source.pitch = 1;
    stage.seconds(1.1);
    CHECK(Heard(stage, 1).wavesBegun() == doctest::Approx(1000).epsilon(0.005));

    // Begun together, the twenty tones add up to 20 * 0.5 = 10, so the output has to be held down
    // to stay below 1.
    for (int i = 0; i < 20; ++i) source.playOnce(tone(1000, 2));
    stage.seconds(1);
    CHECK(Heard(stage, 1).peak() < 1);
    CHECK(Heard(stage, 1).peak() > 0.9);
    CHECK(Heard(stage, 0.9).greatestJump() < 0.16);  // a full tone's own steps

    // Far more than can be heard, each cut off by the next.
    for (int i = 0; i < 300; ++i) source.play();
    stage.seconds(0.5);
    CHECK(Heard(stage, 0.1).peak() <= 1);
    source.play();
    stage.seconds(0.2);
    // The loop alone reaches 0.5, so tones of 2 s that began 1.7 s ago must still sound with it.
    CHECK(Heard(stage, 0.1).peak() > 0.9);
}

TEST_CASE("sounds end with their object, and hiding and showing it plays them anew") {
    Stage stage(R"-([{"name": "a", "AudioSource": {"playWhenShown": true}}])-");
    auto& source = sourceOf(stage, tone(441, 1));
    int ends = 0;
    source.onEnd.connect([&] { ++ends; });
    source.play();
    stage.seconds(0.5);
    source.object().hide();
    source.object().show();
    stage.seconds(0.2);
    CHECK(source.time() == doctest::Approx(0.2).epsilon(0.01));

    source.setEnabled(false);
    stage.seconds(0.1);
    CHECK_FALSE(source.isPlaying());
    CHECK(Heard(stage, 0.05).peak() == 0);
    source.setEnabled(true);
    // Enabling has started the clip again, and this tone begins in the same step, so their waves
    // coincide and add up to 0.5 + 0.5 = 1.
    source.playOnce(tone(441, 1));
    stage.seconds(0.1);
    CHECK(Heard(stage, 0.05).peak() > 0.9);  // one on top of the other
    stage.engine.world.destroy(source.object());
    stage.seconds(0.1);
    CHECK(Heard(stage, 0.05).peak() == 0);
    // Hiding, disabling and destroying cut a sound off, and that isn't an end which onEnd tells.
    CHECK(ends == 0);
}

TEST_CASE("a pause keeps the place, and so does a set time") {
    Stage stage(R"-([{"name": "a", "AudioSource": {}}])-");
    auto& source = sourceOf(stage, tone(441, 1));
    source.setTime(0.25);
    CHECK(source.time() == 0.25);
    source.play();
    stage.seconds(0.25);
    source.pause();
    CHECK_FALSE(source.isPlaying());
    stage.seconds(0.25);
    CHECK(source.time() == doctest::Approx(0.5).epsilon(0.02));
    source.setTime(0.75);
    stage.seconds(0.25);
    CHECK(source.time() == 0.75);
    CHECK(Heard(stage, 0.2).peak() == 0);
    // 0.75 + 0.2 = 0.95 s still lies inside the clip of 1 s, while 1.05 s is past it. Once ended,
    // the source stands at 0 again.
    source.play();
    stage.seconds(0.2);
    CHECK(source.isPlaying());
    stage.seconds(0.1);
    CHECK_FALSE(source.isPlaying());
    CHECK(source.time() == 0);

    source.play();
    stage.seconds(0.1);
    source.clip = tone(441, 2);
    source.setTime(1);
    CHECK_FALSE(source.isPlaying());  // the new clip isn't
    stage.seconds(0.1);
    source.play();
    stage.seconds(0.1);
    CHECK(source.time() == doctest::Approx(1.1));
}

TEST_CASE("a sound that is missing or broken is one line in the log") {
    // Takes away the lines of earlier tests, which would otherwise be counted below.
    takeLogLines();
    Stage stage(R"-([{"name": "a", "AudioSource": {}}])-");
    auto& source = sourceOf(stage, AudioClip::load("sounds/none.ogg"));
    source.play();
    stage.seconds(0.1);
    auto lines = takeLogLines();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text == "There is no sound sounds/none.ogg");

    int ends = 0;
    source.onEnd.connect([&] { ++ends; });
    source.clip = AudioClip::load("sounds/licences.txt");
    source.play();
    stage.seconds(0.1);
    lines = takeLogLines();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text.starts_with("The sound sounds/licences.txt can't be read: "));
    CHECK(ends == 1);  // who waits for its end goes on
}

TEST_CASE("the same steps give the same samples") {
    const auto run = [] {
        Stage stage(R"-([{"name": "a", "AudioSource": {"clip": "sounds/start-tune.ogg", "pitch": 1.3}}])-");
        stage.the<AudioSource>().play();
        for (int i = 0; i < 40; ++i) {
            stage.engine.step(0.001 * (i % 7) + 0.01);
            if (i % 10 == 0) stage.the<AudioSource>().playOnce(AudioClip::load("sounds/pop.ogg"));
        }
        return stage.engine.audio.heard(1).samples();
    };
    const auto first = run();
    // Keeps two empty recordings from passing as equal.
    CHECK(first.size() > rate / 2);
    CHECK(first == run());
}

TEST_CASE("what was heard can be kept as a file") {
    const auto clip = tone(441, 0.5);
    const std::string file = clip->toWav();
    const auto read = AudioClip::fromWav(file);
    REQUIRE(read);
    CHECK(read->sampleCount() == clip->sampleCount());
    CHECK(read->rate() == rate);
    CHECK(read->samples()[25] == doctest::Approx(clip->samples()[25]).epsilon(0.001));
    CHECK_FALSE(AudioClip::fromWav(file.substr(5000)));

    // As children's recordings have always been kept.
    using namespace std::string_literals;
    // The s at the end is needed: it keeps the literal's full length, where a plain one would be
    // cut at its first zero byte.
    const std::string head =
        "RIFF\x2C\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xAC\0\0\x88\x58\1\0\2\0\x10\0data\x08\0\0\0"s;
    const auto old = AudioClip::fromWav(head + "\0\0\0\x40\0\xC0\0\0"s);
    REQUIRE(old);
    CHECK(old->samples() == std::vector{0.f, 0.5f, -0.5f, 0.f});
    CHECK(old->toWav().starts_with(head));
}

TEST_CASE("the clock follows the device evenly") {
    // A device that runs half a thousandth fast and takes pieces of 12 ms, late by up to 3 ms;
    // frames of 16 ms with an uneven one now and then.
    AudioClock clock;
    double now = 0, before = 0, worstStep = 0, worstError = 0;
    // The 18000 frames add up to about 303 s, in which the device gains 0.15 s. A clock that
    // merely added up the frames would be far outside the 0.003 allowed below.
    for (int frame = 0; frame < 60 * 60 * 5; ++frame) {
        const double seconds = frame % 50 == 0 ? 0.033 : 0.0165;
        now += seconds;
        const double played = now * 1.0005;
        // 7919 leaves 2 when divided by 13, so the lateness runs through 0, 2, 4 and so on to 12,
        // then 1, 3, 5 thirteenths of 3 ms. Where it falls back by 11 of them the reading jumps by
        // 2.5 ms, which the clock has to smooth to under 0.5 ms.
        const double lateness = 0.003 * ((frame * 7919) % 13) / 13;
        clock.advance(seconds, played - lateness);
        if (frame < 100) continue;
        // In the first frame that counts, before is still 0 and there is no step to compare.
        if (before > 0) worstStep = std::max(worstStep, std::abs(clock.now() - before - seconds));
        worstError = std::max(worstError, std::abs(clock.now() - played));
        before = clock.now();
    }
    CHECK(worstStep < 0.0005);
    CHECK(worstError < 0.003);
}

TEST_CASE("a loudspeaker that takes no sound counts as missing until it does") {
    Stage stage;
    const StuckSound pipe("SDL_DISKAUDIOFILE");
    Mixer mixer;
    AudioDevice device(mixer);
    // Each round steps the device, empties the pipe if takesSound is set, and only then asks the
    // condition.
    const auto comesTrue = [&](auto condition, bool takesSound = false) {
        return DiskMicrophone::stepUntil(stage, [&] {
            device.step(0.02);
            if (takesSound) pipe.move();
            return condition();
        });
    };
    REQUIRE(comesTrue([&] { return device.isRunning(); }));
    REQUIRE(comesTrue([&] { return device.isMissed(); }));
    CHECK_FALSE(device.isRunning());
    REQUIRE(comesTrue([&] { return device.isRunning(); }, /*takesSound=*/true));
    CHECK_FALSE(device.isMissed());
}
