#include "tests/bench/Listening.h"

#include <aubio/aubio.h>

#include <algorithm>
#include <cmath>
#include <functional>

#include "instruments/listening/MicrophoneFeed.h"
#include "instruments/listening/SoundRecorder.h"
#include "tests/bench/Measure.h"
#include "tests/instruments/MadeSound.h"
#include "tests/play.h"

namespace {

using Source = MadeSound::Source;
using Recordings = std::vector<MadeSound>;

constexpr int rate = MadeSound::rate;
constexpr std::size_t hop = 368;  // samples from one frame to the next, for all: the tracker's own
constexpr double leadIn = 1;      // seconds of nothing but the room's noise, before each tune

/// Each tune loud, usual and soft, in a quiet and in a noisy living room.
Recordings record(Source source, int lowestNote, int highestNote) {
    Recordings recordings;
    for (double peak : {-6, -14, -22})
        for (double noise : {-60, -45}) {
            MadeSound sound(std::uint32_t(100 + recordings.size()));
            sound.rest(leadIn).tune(source, lowestNote, highestNote, 20, peak).rest(0.2);
            recordings.push_back(sound.inLivingRoom().withNoise(noise));
        }
    return recordings;
}

/// Takes the next frame's samples, and says what it makes of all up to their end: Hz, or 0.
using Detector = std::function<float(std::span<const float>)>;

struct Contestant {
    std::string name;
    std::function<Detector()> make;
};

Detector ourTracker() {
    const auto tracker = std::make_shared<Kelvaro::Pitch::PitchTracker>();
    tracker->SetSampleRate(rate);
    // So that each block ends with a frame, as aubio's windows do.
    tracker->ProcessBuffer(std::vector<float>((2 * tracker->DetectSampleOffset() + 1) % hop));
    return [tracker](std::span<const float> samples) {
        tracker->ProcessBuffer(samples);
        return tracker->CurrentPitchRecord().Pitch;
    };
}

/// As it comes: it names a pitch for whatever is louder than -50 dB, the noisy room too. Asking for
/// its confidence would take those away, and could only cost it right frames.
Detector aubio(const char* method, uint_t window) {
    const std::shared_ptr<aubio_pitch_t> detector(new_aubio_pitch(method, window, hop, rate),
                                                  del_aubio_pitch);
    return [detector](std::span<const float> samples) {
        float pitch = 0;
        const fvec_t in{hop, const_cast<float*>(samples.data())};
        fvec_t out{1, &pitch};
        aubio_pitch_do(detector.get(), &in, &out);
        return pitch;
    };
}

std::vector<Contestant> contestants() {
    std::vector<Contestant> all{{"Kelvaro", ourTracker}};
    for (const char* method : {"yin", "yinfast", "yinfft", "mcomb", "fcomb", "schmitt", "specacf"})
        for (uint_t window : {1024, 2048})
            all.push_back(
                {fmt::format("aubio {} {}", method, window), [=] { return aubio(method, window); }});
    return all;
}

/// A detector's answer, beside the recording that knows the truth.
struct Frame {
    const MadeSound* recording;
    std::size_t end;  // the sample with which the answer was there
    float pitch;
};

struct Score {
    int delay = 0;                // milliseconds
    double right = 0, wrong = 0;  // per cent of the frames within notes; the rest have no pitch
};

/// Right is what lies within a quarter tone of the truth that long before.
Score scoreAt(int delay, const std::vector<Frame>& frames) {
    const auto late = std::size_t(delay * rate / 1000);
    double sounding = 0, right = 0, wrong = 0;
    for (const Frame& frame : frames) {
        const float truth = frame.end > late ? frame.recording->pitches[frame.end - late - 1] : 0;
        if (truth == 0) continue;
        ++sounding;
        if (frame.pitch > 0) ++(std::abs(centsBetween(frame.pitch, truth)) < 50 ? right : wrong);
    }
    return {delay, 100 * right / sounding, 100 * wrong / sounding};
}

/// Each is judged at the delay that suits it best.
Score bestScore(const std::vector<Frame>& frames) {
    Score best;
    for (int delay = 0; delay <= 100; ++delay)
        if (const Score score = scoreAt(delay, frames); score.right > best.right) best = score;
    return best;
}

double percentWithPitchInNoise(const std::vector<Frame>& frames) {
    double all = 0, withPitch = 0;
    for (const Frame& frame : frames) {
        if (double(frame.end) > leadIn * rate) continue;
        ++all;
        withPitch += frame.pitch > 0;
    }
    return 100 * withPitch / all;
}

struct Run {
    std::vector<Frame> frames;
    double cost;  // milliseconds of the processor for a second of sound
};

Run listen(const std::function<Detector()>& make, const Recordings& recordings) {
    std::vector<Frame> frames;
    double milliseconds = 0, seconds = 0;
    for (const MadeSound& recording : recordings) {
        const Detector detect = make();
        const double start = clockMilliseconds(CLOCK_THREAD_CPUTIME_ID);
        for (std::size_t end = hop; end <= recording.samples.size(); end += hop)
            frames.push_back({&recording, end, detect(std::span(recording.samples).subspan(end - hop, hop))});
        milliseconds += clockMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start;
        seconds += recording.seconds();
    }
    return {frames, milliseconds / seconds};
}

void compare(const std::string& what, const Recordings& recordings) {
    std::cout << fmt::format("\n{:<34}{:>9}{:>9}{:>16}{:>10}{:>13}\n", what, "right %", "wrong %",
                             "pitch in noise", "delay ms", "ms a second");
    for (const auto& [name, make] : contestants()) {
        const Run run = listen(make, recordings);
        const Score score = bestScore(run.frames);
        std::cout << fmt::format("  {:<32}{:>9.1f}{:>9.1f}{:>14.1f} %{:>10}{:>13.1f}\n", name, score.right,
                                 score.wrong, percentWithPitchInNoise(run.frames), score.delay, run.cost)
                  << std::flush;
    }
}

class IdleDriver : public engine::Component, public Kelvaro::IDetectionDriver {
public:
    void ProcessPitchRecord(const Kelvaro::Pitch::PitchRecord&) override {}
};
REGISTER(IdleDriver);

/// Milliseconds for a second: from the microphone through levels and pitch to the driver.
double costOfListening(const MadeSound& sound) {
    using namespace engine;
    Play play;
    microphone().plugIn(sound.clip("Microphone"));
    SceneObject& ears = world().add("ears");
    auto& recorder = ears.add<IdleDriver>().rec = std::make_shared<Kelvaro::SoundDetection::SoundRecorder>();
    auto& feed = ears.add<Kelvaro::MicrophoneFeed>();
    feed.useMicrophone = true;
    feed.StartStopRecordingIfNeeded();
    recorder->SetRecordingDevice("Microphone");
    recorder->SetBufferProperties(5, 0.05);
    recorder->StartRecording();
    const double start = clockMilliseconds(CLOCK_THREAD_CPUTIME_ID);
    for (int frame = 0; frame < sound.seconds() * 60; ++frame) microphone().step(1 / 60.);
    return (clockMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start) / sound.seconds();
}

}  // namespace

void measureListening() {
    const Recordings singing = record(Source::Singing, 56, 74);
    print("a second of listening to singing", costOfListening(singing.front()), "ms", 10);
    print("a second of listening to loud noise", costOfListening(MadeSound().rest(10).withNoise(-20)), "ms",
          10);
    std::cout << "\nPitch (aim: on singing, more right frames than aubio's best at no more delay)\n";
    compare("children singing, 200 to 600 Hz", singing);
    compare("humming", record(Source::Humming, 56, 74));
    compare("recorder", record(Source::Recorder, 72, 86));
    compare("piano", record(Source::Piano, 48, 79));
}
