/*
 * Checks a song player by the sound that comes out, mostly by when clicks are heard. clicksAt
 * writes songs of short clicks, a Bandstand plays them in even or uneven frames, and Sound gives
 * the last seconds of output, whose onsets spreadOf compares with the times that were due. Sound
 * therefore has to be read right after the pass that it is to cover. Other tests compare loudness,
 * whole samples, log lines or the controller messages that go out with the notes.
 */
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/midi/GeneralMidi.h"
#include "tests/Sound.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;

namespace {

constexpr int claves = 75;
// Leaves the clicks on channel 10, as clicksAt writes them. That is the percussion channel, where
// 75 is an instrument and not a pitch.
const std::string onOwnChannels = R"("forceTrackAsChannel": false)";

// Places are absolute ticks in rising order, 960 to a second. The tempo goes in front of the
// conductor's own events, so one that the conductor sets at tick 0 comes later and wins.
MidiFile clicksAt(const std::vector<int>& places, const MidiTrack& conductor = {}) {
    MidiFile song{480, {conductor, {}}};
    song.tracks[0].insert(song.tracks[0].begin(), MidiEvent::tempoChange(0, 500'000));
    for (int ticks : places) {
        song.tracks[1].push_back(MidiEvent::noteOn(ticks, 10, claves, 100));
        song.tracks[1].push_back(MidiEvent::noteOff(ticks + 20, 10, claves));
    }
    return song;
}

double unevenFrame() { return 1. / Random::real(30, 120); }

/// In seconds: how much the delays of the clicks differ, after the times at which they were due.
double spreadOf(const std::vector<double>& heard, const std::vector<double>& due) {
    // Pairs are formed by position, so one click missing or too many would make all later delays
    // meaningless.
    REQUIRE(heard.size() == due.size());
    std::set<double> delays;
    for (std::size_t i = 0; i < due.size(); ++i) delays.insert(heard[i] - due[i]);
    // Clicks that are evenly late would pass for exact ones; the shortest delay must also lie
    // within 5 milliseconds of the one that the output is known to add.
    CHECK(std::abs(*delays.begin() - MidiOut::delay) < 0.005);
    return *delays.rbegin() - *delays.begin();
}

// Silence but for 40 samples at `at`, which together must fit into `length`.
std::shared_ptr<AudioClip> recordedClick(double at, double length) {
    std::vector<float> samples(std::size_t(length * Mixer::rate));
    std::fill_n(samples.begin() + std::lround(at * Mixer::rate), 40, 0.5f);
    return std::make_shared<AudioClip>("click", 1, Mixer::rate, samples);
}

}  // namespace

TEST_CASE("a song player's notes keep their distance to a millisecond, at any speed and frame rate") {
    // From tick 960 on a quarter lasts 0.72 seconds.
    const MidiFile song = clicksAt({0, 401, 833, 1201, 1559}, {MidiEvent::tempoChange(960, 720'000)});
    // 720'000 microseconds over 480 ticks are 0.0015 seconds a tick, so tick 1201, which is 241
    // after the change, is due at 1.3615 seconds.
    const double times[]{0, 401 / 960., 833 / 960., 1 + 241 * 0.0015, 1 + 599 * 0.0015};
    Bandstand band(onOwnChannels);
    band.load(song);
    for (float speed : {0.25f, 1.f, 1.7f, 3.f})
        for (int frameRate : {30, 120, 0}) {
            INFO("speed ", speed, ", frames a second (0 is uneven) ", frameRate);
            band.player.speed = speed;
            band.player.Play();
            // The song is over within 2 / speed seconds. The rest leaves room for the output's
            // delay, and each Play starts the finished song from its beginning.
            const double length = 2 / speed + 0.3;
            band.pass(length, [&] { return frameRate ? 1. / frameRate : unevenFrame(); });
            std::vector<double> due;
            for (double time : times) due.push_back(time / speed);
            CHECK(spreadOf(Sound(length).onsets(), due) < 0.001);
        }
}

TEST_CASE("count-in, song and repeats follow one another on the beat") {
    Bandstand band(onOwnChannels + R"(, "repeatBarSelection": true, "pickUpBarOnRepeat": false, "speed": 2)");
    band.load(clicksAt({0, 480, 960, 1440, 1920}));
    TimeKeeper& keeper = midi().timeKeeper;
    // The count-in has no sound of its own here, so a click is added. beatAgo places it at the
    // beat, not at the uneven frame in which the listener happens to run.
    keeper.onBeat.connect(
        [&](int, int, int) { midi().out.noteOn(claves, 100, percussionChannel, keeper.beatAgo); });
    band.player.Play(true);
    band.pass(4.95, unevenFrame);
    std::vector<double> due;
    // Twenty beats of 0.25 seconds: four of the count-in and four rounds of the first bar, the
    // last beat at 4.75. The click at tick 1920 belongs to the second bar and must stay out.
    for (int beat = 0; beat < 20; ++beat) due.push_back(beat * 0.25);
    CHECK(spreadOf(Sound(4.95).onsets(), due) < 0.001);
}

TEST_CASE("after half an hour a song's time and its sound are still together") {
    constexpr double quarter = 0.612345;
    constexpr int quarters = 2940;  // 1800.3 seconds
    Bandstand band(onOwnChannels);
    // The second click is due after 2940 * 0.612345 = 1800.29 seconds, in the last of the seconds
    // that are passed below.
    band.load(clicksAt({0, 480 * quarters}, {MidiEvent::tempoChange(0, 612'345)}));
    band.player.Play();
    band.pass(1, unevenFrame);
    const double first = Sound(1).onsets().at(0);
    // Uneven frames by the ten thousand, so that rounding errors would add up if time were merely
    // summed carelessly.
    band.pass(1799, unevenFrame);
    CHECK(std::abs(band.player.time - 1800) < 1e-5);
    CHECK(std::abs(band.player.ticks / 480 * quarter - 1800) < 0.0002);
    band.pass(1, unevenFrame);
    // The last Sound begins at second 1800, which is added to put its onset on the same scale as
    // the first.
    CHECK(spreadOf({first, 1800 + Sound(1).onsets().at(0)}, {0, quarters * quarter}) < 0.001);
}

TEST_CASE("a song player gives the same samples each time") {
    const auto render = [] {
        Bandstand band(R"("useMidiRouter": true)");
        band.load(MidiFile::read(MidiSong::load("songs/this-old-man.mid.bytes")->bytes()));
        band.player.Play();
        band.pass(3, unevenFrame);
        band.player.Seek(20, true, false);
        band.player.speed = 1.5f;
        band.pass(3, unevenFrame);
        return Sound(6);
    };
    const Sound sound = render();
    // Two silent renderings would be equal as well.
    CHECK(sound.decibels() > -40);
    // The bool keeps doctest from printing all samples when they differ.
    CHECK(bool(sound.samples == render().samples));
}

TEST_CASE("recordings sound together with the notes, or lead them") {
    Bandstand band(onOwnChannels + R"(, "music": true)", R"("AudioSource": {}, "AudioSource#2": {})");
    auto& player = band.player;
    // The notes are due at 0.5 and 2.5 seconds of the song, the recorded clicks at 1.5 and 1.
    player.Initialize(clicksAt({480, 2400}).write(), recordedClick(1.5, 3), recordedClick(1, 3));
    band.pass(0.25);
    // A click of the notes and one of a recording differ in loudness.
    const auto clicks = [](double seconds) { return Sound(seconds).onsets(0.1f); };

    SUBCASE("through a pause, and the vocals join in") {
        player.Play();
        band.pass(0.8);
        player.Pause();
        band.pass(0.5);
        player.Continue();
        band.pass(0.3);
        player.SetVocals(true);
        band.pass(2);
        // The pause moves all that follows 0.8 by half a second. The click at 1 is heard at 1.5,
        // before the vocals are switched on at 1.6; the one at 1.5 follows at 2, and the last note
        // at 3.
        CHECK(spreadOf(clicks(3.6), {0.5, 1.5, 2, 3}) < 0.005);
    }
    SUBCASE("the music as the clock") {
        player.synchronizationContext = SynchronizationContext::Music;
        player.Play();
        band.pass(0.2);
        player.SetMusicTime(2.2);
        band.pass(0.6);
        // The leap from 0.2 to 2.2 passes over the first note; only the one at 2.5 is sent by 2.8.
        CHECK(band.notes().size() == 1);
        CHECK(player.state() == MidiSeqStates::Playing);  // beyond the last note
        // The recording is three seconds long and ends the song at 3, not the last note.
        band.pass(0.3);
        CHECK(player.state() == MidiSeqStates::Finished);
    }
    SUBCASE("each by itself, at the song's pace and in its own key") {
        player.SetVocals(true);
        player.SetVocalsVolume(0.25f);
        player.SetSpeed(0.5f);
        player.Play();
        band.pass(0.2);
        player.StopMusic();
        player.SetVocalsTime(0.5);
        CHECK((player.audioVocals()->isPlaying() && !player.audioMusic()->isPlaying()));
        CHECK((player.audioVocals()->volume == 0.25f && player.GetVocalVolume() == 0.25f));
        CHECK((player.audioVocals()->pitch == 0.5f && player.audioVocals()->keepsPitch));
        player.PauseVocals();
        CHECK_FALSE(player.audioVocals()->isPlaying());
        player.StopVocals();
        // Unlike a pause, stopping goes back to the beginning of the recording.
        CHECK(player.audioVocals()->time() == 0);
    }
}

TEST_CASE("of a broken song what is there is heard, or else the log says why not") {
    const std::string whole = scaleSong().write();
    MidiFile withoutTempo = scaleSong();
    withoutTempo.tracks[0].clear();
    MidiFile endlessBars = scaleSong();
    endlessBars.tracks[0] = {MidiEvent::tempoChange(0, 1000), MidiEvent::timeSignature(0, 1, 6)};
    endlessBars.tracks[1].push_back(MidiEvent::meta(480 * 40'000, MidiMeta::EndOfTrack));
    // `notes` is how many are still to be heard. 0 marks a song that must be refused, with one
    // error in the log.
    const struct {
        const char* name;
        std::string bytes;
        std::size_t notes;
    } cases[]{
        {"no tempo", withoutTempo.write(), 8},
        {"cut short", whole.substr(0, whole.find("three")), 3},
        {"an absurd track length", std::string(whole).replace(whole.rfind("MTrk") + 4, 4, "\xFF\xFF\xFF\xF0"),
         8},
        {"format 2", std::string(whole).replace(9, 1, "\x02"), 0},
        {"only a header", whole.substr(0, 14), 0},
        {"no song at all", "Once upon a time", 0},
        {"endless bars", endlessBars.write(), 0},
    };
    Bandstand band(R"("speed": 2)");
    for (const auto& broken : cases) {
        INFO(std::string(broken.name));
        // Empties the log, so that the count below concerns this load alone.
        takeLogLines();
        band.player.Initialize(broken.bytes);
        CHECK(band.told().ends_with(broken.notes ? "loaded, initialized" : "failed, initialized"));
        CHECK(std::ranges::count(takeLogLines(), LogLevel::Error, &LogLine::level) == (broken.notes ? 0 : 1));
        band.pass(0.25);
        band.player.Play();
        band.pass(3.5);
        CHECK(band.notes().size() == broken.notes);
        CHECK((Sound(3.5).peak() > 0.01f) == (broken.notes > 0));
        // At double speed the song is over after two seconds, so the last tenth of the 3.5 must be
        // silent.
        CHECK(Sound(0.1).peak() < 0.001f);
    }
}

TEST_CASE("the position that is heard is at a note as its sound comes out") {
    Bandstand band(onOwnChannels + R"(, "repeatBarSelection": true, "pickUpBarOnRepeat": false, "speed": 2)");
    band.load(clicksAt({480, 1920}));
    auto& player = band.player;
    std::vector<double> beatsAt;
    const double start = audio().now();
    player.OnBeatCount.connect([&](float) { beatsAt.push_back(audio().now() - start); });
    player.Play();
    band.pass(0.05);
    // The song has moved on, but nothing of it has come out yet.
    CHECK(player.heardTicks() == 0);
    band.pass(0.45, unevenFrame);
    const double sinceClick = 0.5 - Sound(0.5).onsets().at(0);
    // The click is at 0.5 seconds of the song, and since it came out twice the elapsed time has
    // been heard.
    CHECK(std::abs(player.heardTime() - (0.5 + 2 * sinceClick)) < 0.01);
    // A listener runs once a frame, and frames last up to 1/30 second. The window therefore
    // reaches from 0.001 before the moment of sound to 0.035 after it.
    CHECK(std::abs(beatsAt.at(1) - (0.25 + MidiOut::delay + 0.017)) < 0.018);

    band.pass(0.54);  // the repeat has been sent, but isn't heard yet
    CHECK(player.ticks < 100);
    // After 1.04 seconds the song is 0.04 into the repeat, while the sound is 0.07 behind, at 0.97
    // of the bar. At 1.17 it is 0.1 into the second round.
    CHECK(player.heardTicks() == doctest::Approx(1920 * 0.97));
    band.pass(0.13);
    CHECK(player.heardTicks() == doctest::Approx(1920 * 0.1));

    player.Pause();
    band.pass(1);
    // By now the sound has caught up with the paused song, and a jump during the pause shows at
    // once.
    CHECK(player.heardTicks() == player.ticks);
    player.Seek(1, false, false);
    CHECK(player.heardTicks() == 960);
}

TEST_CASE("a song that is played as soon as it is loaded has all its opening notes") {
    Bandstand band(onOwnChannels);
    band.player.Initialize(clicksAt({0, 120, 240}).write());
    band.player.Play();
    band.pass(1.5);
    const auto heard = Sound(1.5).onsets();
    REQUIRE(heard.size() == 3);
    // Only the distance between first and last is compared, 240 ticks or 0.25 seconds, as the
    // start itself may wait for the instrument.
    CHECK(std::abs(heard[2] - heard[0] - 0.25) < 0.001);
}

TEST_CASE("a pause skips nothing of a recording, and a timeline's pause is not made up for") {
    Bandstand band(onOwnChannels + R"(, "music": true)", R"("AudioSource": {})");
    auto& player = band.player;
    // The later note, at 2.5 seconds, keeps the song from ending within the test.
    player.Initialize(clicksAt({720, 2400}).write(), nullptr, recordedClick(0.47, 3));
    band.pass(0.25);
    SUBCASE("by its own clock") {}
    SUBCASE("by a timeline") { player.synchronizationContext = SynchronizationContext::MidiTimeline; }
    // Feeds the timeline after each frame, during the pause too, so its clock runs on while the
    // song stands.
    const auto pass = [&](int frames) {
        while (frames-- > 0) {
            band.pass(0.01);
            player.SetTimelineTime(audio().now());
            player.CallUpdate();
        }
    };
    pass(1);
    player.Play();
    pass(50);
    player.Pause();
    pass(100);
    player.Continue();
    pass(50);
    // Sound(2) begins at Play. The recorded click at 0.47 would come out only after the output's
    // delay, beyond the pause at 0.5, so it has to be heard a second later, at 1.47, instead of
    // being dropped. The note at 0.75 moves to 1.75.
    CHECK(spreadOf(Sound(2).onsets(0.1f), {1.47, 1.75}) < 0.005);
}

TEST_CASE("a finger waits for nothing that a song has sent, and a stopped song frees its channels") {
    Bandstand band(R"("useMidiRouter": true)");
    band.load(scaleSong());
    MidiOut& out = midi().out;
    out.prepare(GeneralMidi::percussionKit);
    band.pass(0.25);
    out.allSoundOff();
    // The quiet note takes the usual way with its delay. The loud one after it is sent at once and
    // must not queue behind it.
    out.noteOn(claves, 1, percussionChannel);
    out.noteOn(claves, 100, percussionChannel, MidiOut::atOnce);
    band.pass(0.3);
    CHECK(Sound(0.3).onsets().at(0) < 0.005);

    band.player.Play();
    band.pass(0.1);
    band.player.Stop();
    // Channel 1 is given out again, which it could not be if the stopped song still held it.
    CHECK(midi().router.channelOf(band.player.object(), 0) == 1);
}

namespace {

MidiEvent control(int time, int controller, int value) {
    return {.absoluteTime = time, .command = MidiCommand::ControlChange, .data1 = controller, .data2 = value};
}

}  // namespace

TEST_CASE("a song is mixed as it was written wherever it begins, whatever was heard before it") {
    Bandstand band(onOwnChannels);
    MidiFile other = scaleSong();
    other.tracks[1].insert(other.tracks[1].begin(),
                           {control(0, MidiController::volume, 30), control(0, MidiController::pan, 127)});
    MidiFile song = scaleSong();
    auto& tune = song.tracks[1];
    // The note at tick 960 itself; the volume goes in front of it and so already applies to it.
    const auto later = std::ranges::find(tune, 960, &MidiEvent::absoluteTime);
    // This comes before the insertion at the front, which would make the iterator invalid.
    tune.insert(later, control(960, MidiController::volume, 110));
    tune.insert(tune.begin(), control(0, MidiController::pan, 20));

    std::map<int, int> settings;
    std::string mix;  // at each note that is heard
    // Remembers the last value of each controller, and at each note writes down volume and pan as
    // they stand then. The last note heard decides the result.
    midi().out.onMessage.connect([&](ShortMessage message) {
        if (message.command == MidiCommand::ControlChange) settings[message.data1] = message.data2;
        if (message.isNoteOn())
            mix = fmt::format("{} {}", settings[MidiController::volume], settings[MidiController::pan]);
    });
    const auto hear = [&](const MidiFile& played, const std::function<void()>& begin) {
        band.load(played);
        mix.clear();
        begin();
        band.pass(0.4);
        band.player.Stop();
        return mix;
    };
    const auto play = [&] { band.player.Play(); };
    CHECK(hear(other, play) == "30 127");
    // This song sets neither volume nor pan, so the values of the one before it must have been put
    // back.
    CHECK(hear(scaleSong(), play) == "100 64");
    CHECK(hear(other, play) == "30 127");
    // Begins after both controls, at ticks 0 and 960, which must take effect although their place
    // is jumped over.
    CHECK(hear(song, [&] { band.player.SetBarFromTicks(1440, /*play=*/true, /*withPickUpBar=*/false); }) ==
          "110 20");
    CHECK(hear(other, play) == "30 127");
    CHECK(hear(song, [&] {
              band.player.MuteAllTracks();
              band.player.Play();
              // The volume changes at second 1, while the tracks are muted. The next note, at
              // second 2, is the first to be heard and must have it.
              band.pass(1.6);
              band.player.UnMuteAllTracks();
              band.pass(0.4);
          }) == "110 20");
}
