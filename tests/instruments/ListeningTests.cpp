/*
 * Checks the way of sound from the microphone to a game, with made sounds plugged in as devices.
 * MicrophoneFeed turns them into pitch records for the driver, while SoundRecorder reports volume
 * levels from which VolumeMonitor finds claps. `Room` puts a feed and a noting driver on one
 * object; the tests let time pass and compare what was noted. Feed and recorder share the one
 * `microphone()`, so many tests ask whether it is open after focus, permission, devices or scenes
 * have changed.
 */
#include <cmath>

#include "engine/core/Time.h"
#include "instruments/listening/MicrophoneFeed.h"
#include "instruments/listening/SoundRecorder.h"
#include "instruments/listening/VolumeMonitor.h"
#include "tests/Allocations.h"
#include "tests/DiskMicrophone.h"
#include "tests/LogCount.h"
#include "tests/Stage.h"
#include "tests/instruments/MadeSound.h"

using namespace engine;
using namespace Kelvaro;
using namespace Kelvaro::SoundDetection;
using Source = MadeSound::Source;

namespace {

/// Notes down what it is told.
class NotingDriver : public Component, public IDetectionDriver {
public:
    std::vector<Pitch::PitchRecord> records;
    std::vector<VolumeChangedEvent> levels;
    std::vector<ClapEvent> claps;
    // Runs in the midst of the feed's delivery, so a test can stop the feed or pull out the device
    // there. It does nothing by default, so it can be called unasked.
    std::function<void()> afterRecord = [] {};

    void ProcessPitchRecord(const Pitch::PitchRecord& record) override {
        // Noted before the hook runs, so a record whose hook stops the feed still counts.
        records.push_back(record);
        afterRecord();
    }

    /// With the settings that hear a child's claps at arm's length.
    void listenForClaps() {
        // Can be called again: each call adds another monitor and puts a new recorder in the place
        // of the old one.
        auto& monitor = object().add<VolumeMonitor>().Initialize(100, -0.1, -20, 1000, 1000);
        monitor.SetClapThreshold(-12);
        monitor.ClapHandle.connect([this](const ClapEvent& clap) { claps.push_back(clap); });
        rec = std::make_shared<SoundRecorder>();
        rec->Setup();
        // The level is noted as well as passed on, so tests can compare levels and claps. The
        // connection belongs to the monitor, which the lambda refers to.
        rec->VolumeChanged.connect(monitor, [this, &monitor](const VolumeChangedEvent& level) {
            levels.push_back(level);
            monitor.SetCurrentVolume(level.volume, level.elapsedMilliSeconds);
        });
        // Device and buffer are settled before recording starts.
        rec->SetRecordingDevice(rec->defaultRecordingDeviceName);
        rec->SetBufferProperties(5, 0.05);
        rec->StartRecording();
    }
};
REGISTER(NotingDriver);

struct Room : Stage {
    // Set once the base class has opened the scene. Both refer into that scene, so they can't be
    // used after a test opens another.
    MicrophoneFeed& feed = the<MicrophoneFeed>();
    NotingDriver& driver = the<NotingDriver>();

    Room() : Stage(R"([{"name": "ears", "MicrophoneFeed": {}, "NotingDriver": {}}])", 64, 64) {
        takeLogLines();
    }
    explicit Room(const MadeSound& sound) : Room() { microphone().plugIn(sound.clip("Microphone")); }

    // Changing the field is followed by asking the feed to act on it, as a game would do.
    void want(bool isOn) {
        feed.useMicrophone = isOn;
        feed.StartStopRecordingIfNeeded();
    }
    /// Those that were held for a tenth of a second.
    std::vector<int> notes() const {
        std::vector<int> held;
        int last = 0, count = 0;
        for (const auto& record : driver.records) {
            // `exchange` stores the new note and gives back the one before. An equal note adds one
            // to the count, another starts again at 1.
            count = std::exchange(last, record.MidiNote) == record.MidiNote ? count + 1 : 1;
            // Twelve equal records make a note, and testing for exactly 12 adds a long one just
            // once. 0 means that no note is heard. A note that breaks off and comes back isn't
            // added again, so 60, 60, 62 reads as 60, 62.
            if (count == 12 && last != 0 && (held.empty() || held.back() != last)) held.push_back(last);
        }
        return held;
    }
    // The index has to equal the place in the list, which shows a gap, a repeat or a wrong order
    // alike. Having no records fails too.
    bool gotEachRecordOnce() const {
        for (std::size_t i = 0; i < driver.records.size(); ++i)
            if (driver.records[i].RecordIndex != int(i)) return false;
        return !driver.records.empty();
    }
};

// One second of note 64, which the tests below expect to hear.
MadeSound hum() { return MadeSound().play(Source::Humming, 64, 1, -14); }

}  // namespace

// Four notes of 0.4 seconds last 1.6, so the two seconds below take them all in, despite the
// room's echo and noise.
TEST_CASE("a sung tune reaches the driver, each record once and with its time") {
    MadeSound song;
    for (int note : {60, 64, 67, 72}) song.play(Source::Singing, note, 0.4, -12);
    Room room(song.inLivingRoom().withNoise(-55));
    room.want(false);
    CHECK_FALSE(room.feed.IsRecording());
    room.want(true);
    // Switching on again and then starting outright leaves one line in the log, and mustn't start
    // the records over.
    room.want(true);
    room.feed.StartMicRecording();
    CHECK(LogCount().of("Is currently recording") == 1);
    CHECK(room.driver.microphoneFeed == &room.feed);

    room.seconds(2);
    CHECK(room.notes() == std::vector{60, 64, 67, 72});
    CHECK(room.gotEachRecordOnce());
    // The latest record has to carry the present time of the engine's clock, to within a
    // millisecond.
    CHECK(std::abs(Time::date.secondsSince(room.feed.CurrentPitchRecord().RecordDateTime)) < 0.001);

    room.want(false);
    // Once switched off, not a single record may follow.
    const std::size_t count = room.driver.records.size();
    room.seconds(0.2);
    CHECK(room.driver.records.size() == count);
}

TEST_CASE("the feed takes the device that the desktop prefers, which is the first") {
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"Headset", "USB Microphone", "Other Microphone"}, "Headset"},
        {{"Headset", "Built-in microphone"}, "Headset"}};
    for (const auto& [names, chosen] : cases) {
        // A new room for each case, so that just this case's devices are plugged in.
        Room room;
        for (const auto& name : names) microphone().plugIn(MadeSound().clip(name));
        room.feed.ToggleRecording();
        CHECK(room.feed.recordingDevice() == chosen);
        // The static search answers with the last device in both cases, while the feed and `Setup`
        // take the first.
        CHECK(SoundRecorder::FindRecordingDevice() == names.back());
        SoundRecorder recorder;
        recorder.Setup();
        CHECK(recorder.defaultRecordingDeviceName == "Headset");
        CHECK(SoundRecorder::GetRecordingDeviceNames() == names);
    }
}

TEST_CASE("without a microphone to listen to, that is said once and the app goes on") {
    Room room;
    std::string said;
    SUBCASE("no device") { said = "No device avaible"; }
    SUBCASE("permission refused") {
        microphone().plugIn(hum().clip("Microphone"));
        // A task that is already answered, with a no.
        microphone().permission = Task<bool>::of(false);
        said = "did not grant";
    }
    SUBCASE("pulled out") {
        microphone().plugIn(hum().clip("Microphone"));
        // Pulls the device out while the feed is handing over a record.
        room.driver.afterRecord = [] { microphone().unplug("Microphone"); };
        said = "was unplugged";
    }
    room.want(true);
    room.seconds(1);
    // Coming back to the app tries the microphone again, which must not repeat the message.
    room.engine.setFocus(false);
    room.engine.setFocus(true);
    room.seconds(1);
    CHECK(LogCount().of(said) == 1);
    CHECK_FALSE(microphone().isRecording());

    // Switching off what never came on doesn't open it, though now it could.
    microphone().plugIn(hum().clip("Another Microphone"));
    microphone().permission = Task<bool>::of(true);
    room.want(false);
    CHECK_FALSE(microphone().isRecording());
    room.want(true);
    room.seconds(0.5);
    CHECK(room.feed.CurrentPitchRecord().MidiNote == 64);
}

TEST_CASE("a permission that comes late opens the microphone only when that is still wanted") {
    Room room(hum());
    // A task without an answer yet; the test gives it by hand further down.
    microphone().permission = Task<bool>();
    room.want(true);
    room.frames(3);
    CHECK_FALSE(microphone().isRecording());
    // The subcases run one at a time, and just the first leaves the wish standing until the answer
    // comes.
    bool isWanted = false;
    SUBCASE("still wanted") { isWanted = true; }
    SUBCASE("switched off") { room.want(false); }
    // The feed goes with its scene, so from here on just the microphone itself is asked.
    SUBCASE("scene closed") { room.open("[]"); }
    SUBCASE("app put away") { room.engine.setFocus(false); }
    microphone().permission.state()->complete(true);
    room.frames(3);
    CHECK(microphone().isRecording() == isWanted);
}

TEST_CASE("the app doesn't listen while it is put away, nor once the scene is gone") {
    Room room(hum());
    // Nobody has asked to listen yet, so coming back must not open the microphone.
    room.engine.setFocus(false);
    room.engine.setFocus(true);
    CHECK_FALSE(microphone().isRecording());

    room.want(true);
    room.engine.setFocus(false);
    CHECK_FALSE(microphone().isRecording());
    room.engine.setFocus(true);
    // One start when it was wanted and one on coming back, both with the same device and rate.
    CHECK(LogCount().of("Starting audio input device: Microphone sampleRate: 44100") == 2);
    room.seconds(0.5);
    CHECK(room.notes() == std::vector{64});

    SUBCASE("stopped while away") {
        room.engine.setFocus(false);
        // The stop comes while the microphone is closed anyway, but has to cancel the start that
        // would follow on coming back.
        room.feed.StopMicRecording();
        room.engine.setFocus(true);
    }
    SUBCASE("stopped by the driver amid a frame's records") {
        const std::size_t before = room.driver.records.size();
        room.driver.afterRecord = [&] { room.feed.StopMicRecording(); };
        // One long frame of 0.2 seconds brings some 24 records at about 12 to a tenth of a second.
        // Stopping at the first has to hold back the rest.
        room.engine.step(0.2);
        CHECK(room.driver.records.size() == before + 1);
    }
    SUBCASE("scene closed") { room.open("[]"); }
    // An object that was never active can still be told to start, so closing the scene has to stop
    // the microphone for it too.
    SUBCASE("started on a hidden object") {
        room.open(R"([{"name": "hidden", "active": false, "MicrophoneFeed": {}}])");
        room.the<MicrophoneFeed>().StartMicRecording();
        REQUIRE(microphone().isRecording());
        room.open("[]");
    }
    CHECK_FALSE(microphone().isRecording());
}

TEST_CASE("a game that opens while another window is in front listens once this one is back") {
    Stage stage;
    microphone().plugIn(hum().clip("Microphone"));
    // Put away before the feed exists, so the feed gets no word of losing the focus and has to
    // find out by itself.
    stage.engine.setFocus(false);
    stage.open(R"([{"name": "ears", "MicrophoneFeed": {}, "NotingDriver": {}}])");
    stage.the<MicrophoneFeed>().useMicrophone = true;
    stage.the<MicrophoneFeed>().StartStopRecordingIfNeeded();
    CHECK_FALSE(microphone().isRecording());
    stage.engine.setFocus(true);
    CHECK(microphone().isRecording());
}

TEST_CASE("a microphone without any sound is deaf after some seconds, and holds nobody up") {
    Room room;
    // Outlives the subcase that fills it, so the device stays stuck until the test ends.
    std::optional<StuckSound> stuck;
    SUBCASE("it is muted") { microphone().plugIn(MadeSound().rest(1).clip("Muted")); }
    SUBCASE("it moves no data") {
        stuck.emplace("SDL_DISKAUDIOFILEIN");
        microphone().usesRealDevices = true;
    }
    room.want(true);
    // After 2.9 seconds it isn't deaf yet, after 3.1 it is, so the limit lies between them.
    room.seconds(2.9);
    CHECK_FALSE(room.feed.isDeaf());
    room.seconds(0.2);
    CHECK(room.feed.isDeaf());
    // Closing has to come back even from a device that is stuck.
    room.want(false);
    CHECK_FALSE(microphone().isRecording());
}

TEST_CASE("the feed pauses the sounds that are playing, and only those go on") {
    Stage stage(R"([{"name": "ears", "MicrophoneFeed": {}},
        {"name": "on", "AudioSource": {"clip": "sounds/hint.ogg", "playWhenShown": true}},
        {"name": "off", "AudioSource": {"clip": "sounds/hint.ogg"}}])");
    const auto isPlaying = [&](const char* name) {
        return stage.object(name).get<AudioSource>()->isPlaying();
    };
    // "on" is playing since the scene was shown, and "off" never started. Going on must not start
    // what wasn't paused.
    stage.the<MicrophoneFeed>().PauseAllActiveAudioSources();
    CHECK_FALSE(isPlaying("on"));
    stage.the<MicrophoneFeed>().ResumeAllActiveAudioSources();
    CHECK(isPlaying("on"));
    CHECK_FALSE(isPlaying("off"));
}

// Here -20 and below is silent, and a clap has to follow less than 1000 milliseconds after the
// last silence. A clap uses that silence up: after -20, -0.05 and -1 there is one clap, not two.
TEST_CASE("a clap is a loud level soon after a silent one") {
    struct Level {
        int milliSeconds;
        double volume;
    };
    // The middle level of -10 is neither silent nor a clap. With silence at 800, a loud level at
    // 1800 is 1000 later and too late, while at 1799 it is 999 later and counts.
    const struct {
        std::vector<Level> levels;
        std::vector<int> counts;  // of each clap: how many in a row
        // Claps at 150 and 300 are 150 milliseconds apart: within 1000 the second counts as 2 in a
        // row, within 100 it starts again at 1.
        int consecutiveWithin = 1000;
    } cases[] = {
        {{{200, -INFINITY}, {400, -1}}, {1}},
        {{{200, -20}, {400, -0.05}, {600, -1}}, {1}},
        {{{200, -30}, {400, -2.6}}, {}},
        {{{200, -1}}, {}},
        {{{800, -30}, {1600, -10}, {1800, -1}}, {}},
        {{{800, -30}, {1600, -10}, {1799, -1}}, {1}},
        {{{100, -30}, {150, -1}, {200, -30}, {300, -1}}, {1, 2}},
        {{{100, -30}, {150, -1}, {200, -30}, {300, -1}}, {1, 1}, 100},
    };
    VolumeMonitor monitor;
    std::vector<int> heard;
    monitor.ClapHandle.connect([&](const ClapEvent& clap) { heard.push_back(clap.numConsecutiveClaps); });
    for (const auto& one : cases) {
        CAPTURE(&one - cases);
        heard.clear();
        // One monitor serves all cases, so this has to forget the silence, claps and times of the
        // case before.
        monitor.Initialize(3, -0.1, -20, 1000, one.consecutiveWithin);
        for (const Level& level : one.levels) monitor.SetCurrentVolume(level.volume, level.milliSeconds);
        CHECK(heard == one.counts);
        CHECK(monitor.GetCurrentVolume() == one.levels.back().volume);
    }

    using enum VolumeMonitor::VolumeStatus;
    // -2.5 is just loud enough for a low clap, as -2.6 gave none above.
    CHECK(monitor.GetVolumeStatus(-2.5) == Clap_Low);
    CHECK(monitor.GetVolumeStatus(-0.1) == Clap_High);
    // The lower mark moves along with the threshold: -2.7 was too quiet before and is now a low
    // clap.
    monitor.SetClapThreshold(-2);
    CHECK(monitor.GetVolumeStatus(-2.7) == Clap_Low);
    CHECK(monitor.GetVolumeStatus(-2) == Clap_High);
    // Without the two kinds, the same level is simply a clap.
    monitor.useLowAndHighClap = false;
    CHECK(monitor.GetVolumeStatus(-2) == Clap);
}

TEST_CASE("the recorder tells the peak of each window, also across the end of its ring") {
    MadeSound sound;
    sound.rest(1.5);
    // At 44100 samples a second, a window of 0.25 seconds has 11025, so this index opens the
    // second window and the ring's one second ends at 44099.
    sound.samples[11025] = -0.5f;  // the first of the second window
    sound.samples[44099] = 1;      // the last that the ring holds
    sound.samples[44100] = 0.1f;
    Room room(sound);
    room.driver.listenForClaps();
    SoundRecorder& recorder = *room.driver.rec;
    // Takes values out of range first, to see them brought into it: a buffer of 0.5 becomes 1, and
    // 60 and 40 become 30 and 30. The last pair fits, is kept, and is what the rest of the test
    // records with.
    for (auto [buffer, window, keptBuffer, keptWindow] :
         {std::array{0.5, 0., 1., 0.00125}, {60, 40, 30, 30}, {1, 0.25, 1, 0.25}}) {
        recorder.SetBufferProperties(buffer, window);
        CHECK(recorder.bufferDurationInSeconds() == keptBuffer);
        CHECK(recorder.volumeWindowDurationInSeconds() == keptWindow);
    }
    room.frames(16);
    // The square of the -0.5 above, which has come in by now; its sign doesn't matter.
    CHECK(recorder.audioVal() == 0.25f);
    room.seconds(1);

    std::vector<std::string> told;
    for (const auto& level : room.driver.levels)
        told.push_back(fmt::format("{} {:.1f}", level.elapsedMilliSeconds, level.volume));
    // Half of full scale is -6.0 decibels and a tenth is -20.0. The peak at 44099 belongs to the
    // window that ends at 1000, and the next sample to the one after, so the ring's end neither
    // loses nor mixes them.
    CHECK(told == std::vector<std::string>{"250 -inf", "500 -6.0", "750 -inf", "1000 -0.0", "1250 -20.0"});

    SUBCASE("stopped") { recorder.StopRecording(); }
    // Letting go of the last owner has to close the microphone just as stopping does. `recorder`
    // can't be used after that.
    SUBCASE("dropped") { room.driver.rec.reset(); }
    CHECK_FALSE(microphone().isRecording());
}

TEST_CASE("claps at arm's length are heard in a living room, talking and singing are not taken for them") {
    MadeSound sound;
    std::vector<double> moments;
    const auto clap = [&](double seconds, double peak) {
        // The length so far is the moment at which the clap will start.
        moments.push_back(sound.seconds());
        sound.clap(seconds, peak);
    };
    sound.rest(0.5).talk(2, -20).rest(0.3);
    // The quietest clap, at -10, is just above the threshold of -12 that the driver sets.
    for (double peak : {0, -3, -6, -10}) clap(0.5, peak);
    sound.tune(Source::Singing, 57, 72, 4, -18).rest(0.3);
    for (double peak : {-2, -8, -4, -9}) clap(0.22, peak);
    Room room(sound.rest(0.3).inLivingRoom().withNoise(-45));

    // Whichever has opened the microphone, the recorder gets each sample once.
    SUBCASE("the recorder first") {
        room.driver.listenForClaps();
        room.want(true);
    }
    SUBCASE("the feed first") {
        room.want(true);
        room.driver.listenForClaps();
        // Lets the feed run for a frame before the sound is examined.
        room.frames(1);
    }
    SUBCASE("the feed in the recorder's place, after the app was away") {
        room.driver.listenForClaps();
        room.want(true);
        // The recorder had opened the microphone, and on coming back the feed opens it for both.
        room.engine.setFocus(false);
        room.engine.setFocus(true);
    }
    room.seconds(sound.seconds());
    // An equal number shows that no clap was missed and that no word or sung note was taken for
    // one. Without it, the loop below could reach past the end.
    REQUIRE(room.driver.claps.size() == moments.size());
    // Levels come in windows of 0.05 seconds, so a clap may be told up to about that much late;
    // 0.06 leaves a little more.
    for (std::size_t i = 0; i < moments.size(); ++i)
        CHECK(std::abs(double(room.driver.claps[i].elapsedMilliSeconds) / 1000 - moments[i]) < 0.06);
}

TEST_CASE("nothing on the capture thread asks for memory") {
    const MadeSound song = MadeSound().rest(0.1).clap(0.2, -3).tune(Source::Singing, 60, 72, 6, -10);
    Room room(song);
    room.want(true);
    room.driver.listenForClaps();
    // One frame first, so that what is set up on the first use isn't counted.
    room.frames(1);
    const long before = allocationCount();
    // Called straight from the test, as the capture thread would, so that the count covers this
    // call alone.
    room.feed.onSampleBuffer(song.samples, {});  // more than its queue holds
    CHECK(allocationCount() == before);
    room.frames(1);
    // Even when more arrives than fits, the records that come out are numbered without gaps.
    CHECK(room.gotEachRecordOnce());
    CHECK_FALSE(room.driver.claps.empty());
}

TEST_CASE("notes and claps cross from a real capture thread, while recorders come and go") {
    MadeSound sound;
    sound.rest(0.3).clap(0.3, -3).play(Source::Recorder, 72, 0.4, -20).play(Source::Recorder, 79, 0.4, -20);
    Room room;
    const DiskMicrophone disk(sound.samples);
    room.driver.listenForClaps();
    // The recorder opens the microphone and leaves, the feed opens it again, and the recorder
    // joins it while it runs.
    room.driver.rec->StopRecording();
    room.want(true);
    room.driver.rec->StartRecording();
    // A real thread delivers when it likes, so the test steps until the notes are there instead of
    // for a fixed time.
    REQUIRE(disk.stepUntil(room, [&] { return room.notes().size() == 2; }));
    CHECK(room.notes() == std::vector{72, 79});
    CHECK(room.driver.claps.size() == 1);

    for (int i = 0; i < 5; ++i) {
        // Drops the recorder before while sound is still arriving. The levels are emptied after
        // that, so the next one must come from the new recorder.
        room.driver.listenForClaps();
        room.driver.levels.clear();
        REQUIRE(disk.stepUntil(room, [&] { return !room.driver.levels.empty(); }));
    }
    // Five changes of recorder must not cost the feed a record or give it one twice.
    CHECK(room.gotEachRecordOnce());
}
