#include "engine/microphone/Microphone.h"

#include <cmath>
#include <numbers>
#include <numeric>

#include "engine/audio/SoundQueue.h"
#include "tests/DiskMicrophone.h"
#include "tests/LogCount.h"
#include "tests/play.h"

using namespace engine;

namespace {

struct Tape final : MicrophoneReceiver {
    std::vector<float> samples;
    // Atomic, as the delivering thread writes it and the test reads it.
    std::atomic<bool> wasOnOtherThread = false;

    void onSampleBuffer(std::span<const float> buffer, DateTime) override {
        if (!tasks().isMainThread()) wasOnOtherThread = true;
        for (float sample : buffer) queue_->add(sample);
        // Samples can't be taken before they are sent, so one call passes on the whole buffer.
        queue_->send();
    }
    void onHandOver() override {
        while (const auto sample = queue_->take()) samples.push_back(*sample);
    }

private:
    using Queue = SoundQueue<float, 1 << 16>;
    // Room for 65,536 samples, kept on the heap because tapes are local variables.
    const std::unique_ptr<Queue> queue_ = std::make_unique<Queue>();
};

// Each sample is worked out from its index, so no error adds up and the same tone can be compared
// at another rate.
float wave(double hertz, std::size_t index, int rate) {
    return float(0.5 * std::sin(2 * std::numbers::pi * hertz * double(index) / rate));
}

}  // namespace

TEST_CASE("a sound queue keeps the order between two threads, and refuses what has no room") {
    SoundQueue<int, 4> queue;
    for (int i = 0; i < 4; ++i) CHECK(queue.add(i));
    CHECK_FALSE(queue.add(4));
    CHECK_FALSE(queue.take());
    queue.send();

    constexpr int count = 2000;
    // Starts at 4, as 0 to 3 are already sent. With room for only four, both sides have to wait
    // for each other again and again.
    std::jthread giver([&] {
        for (int i = 4; i < count; ++i) {
            while (!queue.add(i)) std::this_thread::yield();
            queue.send();
        }
    });
    std::vector<int> taken, given(count);
    while (taken.size() < count)
        if (const auto value = queue.take())
            taken.push_back(*value);
        else
            std::this_thread::yield();
    std::iota(given.begin(), given.end(), 0);
    CHECK(taken == given);
}

TEST_CASE("a file in the microphone's place is heard in the asked form, frame by frame, and then silence") {
    const TemporaryFolder folder;
    std::vector<float> stereo;
    for (std::size_t i = 0; i < 24000; ++i) stereo.insert(stereo.end(), 2, wave(300, i, 48000));
    // The stream is closed at the end of this statement, so the file is complete before it is
    // opened as a microphone.
    std::ofstream(folder.path / "song.wav") << AudioClip("", 2, 48000, stereo).toWav();

    Play play({.microphone = folder.path / "song.wav"});
    REQUIRE(microphone().devices() == std::vector<std::string>{"song"});
    Tape tape;
    REQUIRE(microphone().start("song", 22050, 1, tape));
    play.wait(1);
    microphone().stop();
    play.wait(0.1);

    // One second at 22050, and nothing more after the stop. The song lasts 24000 / 48000 = 0.5
    // seconds, or 11025 samples, so the checks below leave a margin around that point.
    REQUIRE(tape.samples.size() == 22050);
    float greatestError = 0;
    for (std::size_t i = 100; i < 10900; ++i)
        greatestError = std::max(greatestError, std::abs(tape.samples[i] - wave(300, i, 22050)));
    CHECK(greatestError < 0.002);
    CHECK(std::all_of(tape.samples.begin() + 11100, tape.samples.end(), [](float s) { return s == 0; }));
}

TEST_CASE("a microphone file that can't be read is named at the start") {
    CHECK_THROWS_WITH(Microphone(false, "nothing.wav"),
                      doctest::Contains("nothing.wav can't be the microphone"));
}

TEST_CASE("the microphone starts only what is there, allowed and free, and gives only sound samples") {
    Stage stage;
    Tape tape, other;
    CHECK_FALSE(microphone().start("wild", 44100, 1, tape));
    microphone().plugIn(std::make_shared<AudioClip>("wild", 1, 44100, std::vector<float>{NAN, 7, -INFINITY}));
    for (const Task<bool>& answer : {Task<bool>(), Task<bool>::of(false)}) {
        microphone().permission = answer;
        CHECK_FALSE(microphone().start("wild", 44100, 1, tape));
    }
    microphone().permission = Task<bool>::of(true);
    CHECK(microphone().start("wild", 44100, 1, tape));
    CHECK_FALSE(microphone().start("wild", 44100, 1, other));
    stage.frames(1);
    // Only the clip's own three samples count: no number becomes 0, and what is too loud is cut to
    // 1 or -1.
    tape.samples.resize(3);
    CHECK(tape.samples == std::vector<float>{0, 1, -1});

    microphone().unplug("wild");
    stage.frames(5);
    CHECK_FALSE(microphone().isRecording());
    const LogCount log;
    // Not plugged in, an empty permission, a refused one, and already recording for another tape.
    CHECK(log.of("can't be started") == 4);
    CHECK(log.of("was unplugged") == 1);
}

TEST_CASE("a real device delivers on its own thread, and loses nothing") {
    std::vector<float> played(8000);
    for (std::size_t i = 0; i < played.size(); ++i) played[i] = wave(300, i, 48000) + 0.25f;
    Stage stage;
    Tape tape;
    const DiskMicrophone disk(played);
    REQUIRE(microphone().start(microphone().devices().at(0), 48000, 1, tape));
    REQUIRE(disk.stepUntil(stage, [&] { return tape.samples.size() >= played.size(); }));
    CHECK(tape.wasOnOtherThread);
    // Recording may run on past the played samples. The rest must match exactly.
    tape.samples.resize(played.size());
    CHECK(tape.samples == played);
}
