/*
 * Puts a song player through whole songs and compares what it reports and sends with written
 * expectations. The song that Scale loads has eight quarter notes in two bars; at 480 ticks to a
 * quarter and 120 quarters a minute a second is 960 ticks, from which the expected ticks and times
 * follow. A test acts on the player, lets time go by with pass, then reads told(), notes() and
 * held; the first two start afresh after being read, so a bare call drops what came before. The
 * later tests use Tour to act from inside the player's events.
 */
#include "engine/core/Random.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;
using doctest::Approx;
using enum MidiSeqStates;

namespace {

using Notes = std::vector<int>;
// One note a quarter, from 60 at tick 0 to 72 at tick 3360, so that the song ends at tick 3840,
// after four seconds.
const Notes wholeScale{60, 62, 64, 65, 67, 69, 71, 72};

/// Stops the song once in front of one note, and keeps the notes that it is handed.
class Gatekeeper : public Component, public IMidiSeqKaraokeScriptAddon {
public:
    // The data1 of the note to stop at. 0 stands for none, and it goes back to 0 once it has been
    // hit.
    int pausesAt = 0;
    Notes handed;
    bool awokeWithOwner = false;

    void AddonAwake() override { awokeWithOwner = bool(owner); }
    bool PauseBeforeEvent(int trackNr, int eventNr) override {
        const MidiEvent& event = *owner->GetMidiEventForTrack(trackNr, eventNr);
        // The exchange yields the old, nonzero value and clears it in one step. Without the
        // clearing, Continue would run into the same note again, and the song could not get past
        // it.
        return event.isNoteOn() && event.data1 == pausesAt && std::exchange(pausesAt, 0);
    }
    void SendMidiOut(int, int, const MidiEvent& event, double) override {
        if (event.isNoteOn()) handed.push_back(event.data1);
    }
};
// Lets the class be named in a band's settings, as the add-on test does with "Gatekeeper".
REGISTER(Gatekeeper);

// The settings are members of a JSON object without its braces; those in `beside` describe
// components that share the player's object.
struct Scale : Bandstand {
    explicit Scale(const std::string& settings = "", const std::string& beside = "")
        : Bandstand(settings, beside) {
        load(scaleSong());
    }
};

}  // namespace

TEST_CASE("a song is played, paused and finished, and tells of each in order") {
    Scale band(R"("metronome": true)");
    auto& player = band.player;
    std::vector<std::pair<MidiSeqStates, MidiSeqStates>> changes;
    // The listener runs before the change takes effect: state() still gives the old state while
    // `next` is the new one, hence the first pair of None and Playing.
    player.OnStateChange.connect([&](MidiSeqStates next) { changes.emplace_back(player.state(), next); });
    player.Play();
    band.pass(1.2);
    CHECK(band.told() ==
          "tempo 120, play, tempo 120, beat 1 4 4, sentence one two three., beat 2 4 4, beat 3 4 4");
    player.Pause();
    CHECK(band.held.empty());
    // Five seconds in a pause must leave the time at 1.2, or else the tick count below would be
    // far too high.
    band.pass(5);
    CHECK(player.time == Approx(1.2));
    player.Continue();
    band.pass(1.4);
    // 1.2 + 1.4 seconds of playing are 2.6 seconds, times 960 is 2496. That is 5.2 quarters, so
    // the sixth beat is running, the second of bar 2.
    CHECK(player.ticks == Approx(2496));
    CHECK(std::tuple(player.bar, player.beat, player.beatCount) == std::tuple(2, 2, 6));
    player.metronome = false;
    CHECK(band.told().starts_with("pause, resume, beat 4 4 4, sentence four five six seven, beat 1 4 4"));
    band.pass(2);
    CHECK(band.told() == "finished");
    CHECK(band.notes() == wholeScale);
    CHECK(changes ==
          decltype(changes){{None, Playing}, {Playing, Pausing}, {Pausing, Playing}, {Playing, Finished}});
    // Play on a finished song starts over from the first note instead of going on from the end.
    player.Play();
    band.pass(0.1);
    CHECK(band.notes() == Notes{60});
}

TEST_CASE("words are announced on time, and early by their offset") {
    // At 960 ticks a second these offsets are 240 and 120 ticks.
    Scale band(R"("wordTimeOffset": -0.25, "wordTimeFinishedOffset": -0.125)");
    auto& player = band.player;
    std::string told;
    // Inside a listener the ticks are those of the event itself, not of the frame that got to it,
    // so exact numbers can be compared.
    const auto note = [&](const std::string& what) { told += fmt::format("{}@{:.0f} ", what, player.ticks); };
    player.OnWord.connect([&](const WordText&) { note(fmt::format("word{}", player.wordPos)); });
    player.OnWordFinished.connect([&] { note("end"); });
    player.OnWordOffset.connect([&](const WordText&) { note("soon"); });
    player.OnWordOffsetFinished.connect([&] { note("soon-end"); });
    player.OnVerse.connect([&](const MidiText&) { note("verse"); });
    player.Play();
    band.pass(1.05);
    // The word at 480 is foretold at 480 - 240. Its early end counts both offsets: it ends at 960,
    // and 960 - 240 - 120 is 600.
    CHECK(told == "soon@240 word0@480 verse@480 soon-end@600 soon@720 end@960 word1@960 ");
}

TEST_CASE("a count-in lasts one bar at the song's speed, and a pause gives up the rest of it") {
    // At double speed a bar of four quarters takes one second, so 0.99 seconds hold all four beats
    // of the count-in and none of the song.
    Scale band(R"("speed": 2)");
    band.player.Play(true);
    band.pass(0.99);
    CHECK(band.told() ==
          "tempo 120, count-in 0, begin 0, count 0 3, beat 1 4 4, count 0 2, beat 2 4 4, count 0 1, beat 3 4 "
          "4, "
          "count 0 0, beat 4 4 4");
    CHECK(band.notes().empty());
    band.pass(0.11);
    CHECK(band.told() == "counted, play, tempo 120");
    // Of 1.1 seconds one went to the count-in; the remaining 0.1 counts twice at this speed.
    CHECK(band.player.time == Approx(0.2));

    // Bars are counted from 0 here, so this is the second one. The pause falls into its count-in,
    // and Continue then reports only "resume", with no further counts.
    band.player.SetBar(1, true, true);
    band.player.Pause();
    band.told();
    band.pass(2);
    band.player.Continue();
    CHECK(band.told() == "resume");
}

TEST_CASE("a jump plays nothing from before its goal, and leaves no note ringing") {
    // A note exactly at the goal still plays: second 3 is tick 2880, where 71 begins. Tick 2401 is
    // just past the start of 69, which is left out. Bar 99 ends up at the last bar, and a goal at
    // the song's very end, second 4, changes nothing.
    const struct {
        std::function<void(MidiSeqKaraokeScript&)> jump;
        Notes rest;
    } cases[]{
        {[](auto& player) { player.SetBar(1, false, false); }, {67, 69, 71, 72}},
        {[](auto& player) { player.SetBar(99, false, false); }, {67, 69, 71, 72}},
        {[](auto& player) { player.SetBarFromTicks(2401, false, false); }, {71, 72}},
        {[](auto& player) { player.Seek(3, false, false); }, {71, 72}},
        {[](auto& player) { player.Seek(3.9, false, false); }, {}},
        {[](auto& player) { player.Seek(0, false, false); }, wholeScale},
        {[](auto& player) { player.Seek(4, false, false); }, {64, 65, 67, 69, 71, 72}},  // no jump
    };
    Scale band;
    for (const auto& [jump, rest] : cases) {
        band.player.Play();
        // Plays 60 and 62, the latter still sounding at the jump, and the next line drops both
        // from the list.
        band.pass(0.7);
        band.notes();
        jump(band.player);
        // Longer than the whole song, so that even the jump to second 0 reaches the end.
        band.pass(4.1);
        CHECK(band.notes() == rest);
        CHECK(band.held.empty());
        CHECK(band.player.bar == 2);
        CHECK(band.player.state() == Finished);
    }

    band.told();
    band.player.Seek(3.8, false, false);
    CHECK(band.told() == "seek 3.8, pause");
    band.player.Continue();
    band.pass(0.1);
    CHECK(band.told() == "resume, sentence four five six seven");  // the line that is being sung, alone
}

TEST_CASE("a song is played to its end at any tempo") {
    Scale band;
    for (float tempo : {80.f, 240.f}) {
        band.player.Play();
        // The first millisecond still runs at the song's own tempo; the new one is set only once
        // the song is playing.
        band.pass(0.001);
        band.player.tempo = tempo;
        // Eight quarters take 6 seconds at 80 and 2 seconds at 240. The two checks lie 0.02
        // seconds to either side of that end, give or take the first millisecond.
        band.pass(8 * 60 / tempo - 0.02);
        CHECK(band.player.state() == Playing);
        band.pass(0.04);
        CHECK(band.player.state() == Finished);
        CHECK(band.notes() == wholeScale);
    }
}

TEST_CASE("songs as other programs write them are played to their end") {
    using namespace std::string_literals;
    // A track length takes four bytes, highest first; the upper two stay 0, which is enough for
    // tracks below 65536 bytes.
    const auto number = [](std::size_t value) { return "\0\0"s + char(value >> 8) + char(value); };
    const auto song = [&](char format, const std::vector<std::string>& tracks) {
        // The s suffix matters in these strings: without it each would be cut off at its first
        // zero byte.
        std::string bytes = "MThd\0\0\0\6\0"s + format + '\0' + char(tracks.size()) + "\0\x60"s;
        for (const std::string& track : tracks) bytes += "MTrk" + number(track.size()) + track;
        return bytes;
    };
    const std::string end = "\0\xFF\x2F\0"s;
    // Two quarters of 96 ticks; the second note is ended by a velocity of 0, without a status of its own.
    const std::string notes = "\0\x90\x3C\x40\x60\x3C\0\0\x3E\x40\x60\x3E\0"s;
    const std::string slow = "\0\xFF\x51\3\x0F\x42\x40"s, quick = "\0\xFF\x51\3\3\xD0\x90"s;
    // Takes off the leading delta time of 0 and puts one quarter, 96 ticks, in its place.
    const std::string halfway = "\x60" + quick.substr(1);
    // Without a tempo a quarter lasts half a second. `slow` makes it one second and `quick` a
    // quarter of one, so a change halfway gives 1 + 0.25 seconds. In the fourth case `quick` comes
    // after the last note and shortens nothing. The second case drops the three bytes of the last
    // note-off and lets the end of the track take over its 96 ticks.
    const struct {
        const char* what;
        std::string bytes;
        double seconds;
    } cases[]{
        {"one track for all, and no end of it", song(0, {notes}), 1},
        {"a note that never ends", song(0, {notes.substr(0, notes.size() - 3) + "\x60" + end.substr(1)}), 1},
        {"its tempo in a track of its own, which ends at once", song(1, {slow + end, notes + end}), 2},
        {"a tempo that changes in the track of the notes", song(1, {end, slow + notes + quick + end}), 2},
        {"the tempos in the last track", song(1, {notes + end, slow + halfway + end}), 1.25},
    };
    Bandstand band;
    for (const auto& example : cases) {
        INFO(example.what);
        band.player.Initialize(example.bytes);
        band.pass(0.3);
        CHECK(band.player.duration() == Approx(example.seconds));
        band.player.Play();
        band.pass(example.seconds + 0.02);
        CHECK(band.player.state() == Finished);
        CHECK(band.notes() == Notes{60, 62});
        // Holds for the note without a note-off too: the end of the song has to release it.
        CHECK(band.held.empty());
    }
}

TEST_CASE("a selection is played, and then stands or repeats") {
    Scale band;
    auto& player = band.player;
    SUBCASE("of bars") {
        // With the default bars the selection is the first bar alone, two seconds long.
        player.useBarSelection = true;
        player.Play();
        CHECK(band.told() == "pause, tempo 120, resume");
        band.pass(2.5);
        band.told();
        // Standing at the end, the player reports it anew in each frame, hence two reports for two
        // frames.
        band.frames(2);
        CHECK(band.told() == "bars-end 1, bars-end 1");
        CHECK(band.notes() == Notes{60, 62, 64, 65});
        CHECK(band.held.empty());
    }
    SUBCASE("of ticks") {
        player.useTicksSelection = true;
        player.startTicks = 1440;
        // The end is exclusive: 65 at 1440 and 67 at 1920 play, but 69, which begins exactly at
        // 2400, does not.
        player.endTicks = 2400;
        player.Play();
        band.pass(3);
        CHECK(band.told().ends_with("ticks-end 2"));
        CHECK(band.notes() == Notes{65, 67});
    }
    SUBCASE("again and again") {
        player.useBarSelection = player.repeatBarSelection = true;
        player.startBar = player.endBar = 1;
        player.Play();
        band.pass(1.9);
        band.told();
        // Crosses the bar's end at 2.0 seconds. The repeat starts with a count-in of two seconds,
        // so 67 returns at 4.0, just inside the 4.1 seconds that pass in all.
        band.pass(0.2);
        CHECK(band.told().starts_with("repeat 1, bars-end 2, pause, tempo 120, count-in 1"));
        band.pass(2);
        CHECK(band.notes() == Notes{67, 69, 71, 72, 67});
        player.Stop();
        // With a selection, Stop goes back to the selection's first tick and pauses there, where a
        // stop without one leads to None.
        CHECK(player.state() == Pausing);
        CHECK(player.ticks == 1920);
    }
}

TEST_CASE("a finished song repeats after two seconds with the same tracks muted, unless it is stopped") {
    Scale band(R"("repeatTrackOnFinish": true, "lyricTrack": -1)");
    band.player.Play();
    // The song ends at 4.0 and would start again at 6.0 seconds; the two seconds that follow the
    // mute end at 5.9, just before that.
    band.pass(3.9);
    band.player.MuteTrack(1);
    band.told();
    band.pass(2);
    CHECK(band.told() == "finished, stop");
    band.notes();
    band.pass(4.5);
    CHECK(band.told() == "tempo 120, play, tempo 120, finished, stop");
    CHECK(band.notes().empty());
    band.player.Stop();
    // Long enough for another repeat to have begun, had Stop not called it off.
    band.pass(3);
    CHECK(band.told() == "stop");
}

TEST_CASE("each listener hears once of a load as the scene starts, however late it comes") {
    Stage stage;
    auto& player = world().add("Player").add<MidiSeqKaraokeScript>();
    player.midiFileTextAsset = MidiSong::load("songs/twinkle-twinkle.mid.bytes");
    player.playOnStart = true;
    player.delay = 0.5f;
    int early = 0, late = 0;
    player.OnMidiLoaded.connect([&] { ++early; });
    stage.frames(1);
    CHECK(early == 1);
    // Connected after the load was already announced to the first listener, and still due one call
    // of its own.
    player.OnMidiLoaded.connect([&] { ++late; });
    stage.seconds(0.4);
    CHECK(std::pair(early, late) == std::pair(1, 1));
    CHECK(player.state() == None);
    // Makes 0.8 seconds, past the delay of 0.5. Playing on start begins with a count-in, so the
    // state is PickUpBar rather than Playing.
    stage.seconds(0.4);
    CHECK(player.state() == PickUpBar);
    player.Initialize(player.midiFileTextAsset);
    CHECK(std::pair(early, late) == std::pair(2, 2));
}

TEST_CASE("a song follows a clock from outside") {
    Scale band(R"("update": "Thread")");
    auto& player = band.player;
    SUBCASE("a manual one, and jumps where that leaps") {
        player.synchronizationContext = SynchronizationContext::Manual;
        player.Play();
        // From 0.1 to 2.9 and from 3.05 to 0.45 are leaps, whose notes are left out. The small
        // steps after them play what they cross: 71 at 3.0 and 62 at 0.5. The leap back also
        // releases 71, so only 62 is held.
        for (double time : {0.1, 2.9, 3.05, 0.45, 0.55}) player.Update(time);
        CHECK(band.notes() == Notes{60, 71, 62});
        CHECK(band.held == Notes{62});
        player.Update(3.9);
        player.Update(4);
        CHECK(player.state() == Finished);
    }
    SUBCASE("a timeline, which leaves nothing out") {
        player.synchronizationContext = SynchronizationContext::MidiTimeline;
        player.Play();
        player.SetTimelineTime(1.2);
        // Setting the timeline's time and a plain Update send nothing yet; CallUpdate then plays
        // all that lies between the old time and the new.
        player.Update();
        CHECK(band.notes().empty());
        player.CallUpdate();
        CHECK(band.notes() == Notes{60, 62, 64});
        CHECK(player.time == Approx(1.2));
    }
}

TEST_CASE("a song waits for its playing delay, and while its player is hidden") {
    Scale band(R"("playingDelay": 1)");
    band.player.Play();
    band.pass(1.25);
    CHECK(band.player.time == Approx(0.25));
    // With this component on the object, hiding it releases the note that is sounding.
    band.player.object().add(*ClassInfo::find("MidiCleanUp"));
    band.player.object().hide();
    CHECK(band.held.empty());
    band.pass(2);
    band.player.object().show();
    band.pass(0.1);
    // The delay, the two hidden seconds and the song stay apart: 0.25 from before plus 0.1 from
    // after.
    CHECK(band.player.time == Approx(0.35));
}

TEST_CASE("the last add-on gets the events, and may stop the song in front of one") {
    Scale band(R"("addonsFromObject": true, "addonObject": ".")", R"("Gatekeeper": {})");
    auto& keeper = band.the<Gatekeeper>();
    CHECK(keeper.awokeWithOwner);
    keeper.pausesAt = 64;
    band.player.Play();
    SUBCASE("of muted tracks too where it is asked") {
        band.player.usePauseOnNote = true;
        band.player.MuteTrack(1);
        band.pass(3);
        CHECK(keeper.handed == Notes{60, 62});
        CHECK(band.player.ticks == 960);
        band.player.Continue();
        band.pass(3.1);
        CHECK(keeper.handed == wholeScale);
        CHECK(band.notes().empty());
        // doctest runs the test once for each subcase. The lines at the end expect that nothing
        // was handed over, which holds only for the other two.
        return;
    }
    SUBCASE("but none of a muted track") { band.player.MuteTrack(1); }
    SUBCASE("nor with the output off") { band.player.kelvaro = false; }
    band.pass(4.1);
    CHECK(keeper.handed.empty());
    // The song got to its end although pausesAt still names 64: a note that isn't handed over
    // can't stop it either.
    CHECK(band.player.state() == Finished);
}

// Listeners

namespace {

// The names with which `inside` is called. Tests go through the whole list and require that each
// event really occurs in a walk, so a new name here needs a step there that raises it.
const std::string allEvents[]{"loaded", "initialized", "state",  "tempo",    "count-in",  "begin",    "count",
                              "beat",   "counted",     "play",   "note",     "word",      "sentence", "pause",
                              "resume", "seek",        "repeat", "bars-end", "ticks-end", "finished", "stop"};

/// Takes a player through all its events, and calls `act` from inside those of one name.
struct Tour : Bandstand {
    /// Stops where `isOver` says so.
    void walk(const std::function<bool()>& isOver) {
        // isOver is asked before each step, and before the player is touched in the loop, because
        // the player may be destroyed by then. At speed 10 a frame of 0.02 seconds is 0.2 seconds
        // of song: from 1.9 it crosses the end of the first bar, from 3.9 the end of the song.
        const std::function<void()> steps[]{
            [&] { player.Initialize(scaleSong().write()); },
            [&] { player.Play(true); },
            [&] {
                while (!isOver() && player.ticks < 600 && ++frames_ < 30) pass(0.02);
            },
            [&] { player.Pause(); },
            [&] { player.Continue(); },
            [&] { player.Seek(1.9, true, false); },
            [&] { player.repeatBarSelection = true, pass(0.02); },
            [&] {
                player.repeatBarSelection = false, player.useTicksSelection = true, player.Play(), pass(0.02);
            },
            [&] { player.useTicksSelection = false, player.Seek(3.9, true, false); },
            [&] { pass(0.02); },
            [&] { player.Stop(); },
        };
        // The count-in takes ten frames and the way to tick 600 about four more. The limit of 30
        // ends the loop when a listener has kept the player from getting there.
        frames_ = 0;
        for (const auto& step : steps)
            if (!isOver()) step();
    }

    Tour() : Bandstand(R"("speed": 10, "metronome": true)") {
        player.OnStateChange.connect([this](auto) { inside("state"); });
        player.OnWord.connect([this](const WordText& word) {
            inside("word");
            CHECK_FALSE(word.text.empty());  // it outlives whatever the listener did
        });
    }

private:
    int frames_ = 0;
};

}  // namespace

TEST_CASE("what a listener does from inside any event holds") {
    MidiFile other = scaleSong();
    other.tracks = {{MidiEvent::noteOn(0, 1, 40, 100), MidiEvent::noteOff(480, 1, 40)}};
    const struct {
        const char* name;
        std::function<void(MidiSeqKaraokeScript&)> act;
        MidiSeqStates state;  // afterwards
        Notes notes;          // when it has played on to the end
    } actions[]{
        {"rewind", [](auto& player) { player.Stop(); }, None, wholeScale},
        {"seek", [](auto& player) { player.Pause(), player.Seek(3, false, false); }, Pausing, {71, 72}},
        {"load", [&](auto& player) { player.Initialize(other.write()); }, None, {40}},
        {"load nothing", [](auto& player) { player.Initialize(""); }, None, {}},
    };
    Tour tour;
    tour.load(scaleSong());  // or the first to play would wait for its instrument
    auto& player = tour.player;
    for (const auto& action : actions)
        for (const std::string& event : allEvents) {
            INFO(action.name, " inside ", event);
            bool hasActed = false;
            // The previous round's handler refers to variables that are gone, so it has to be
            // replaced before Initialize raises an event.
            tour.inside = [](auto&) {};
            player.Initialize("");
            tour.inside = [&](const std::string& name) {
                // Acts once only, as the action raises events itself and would otherwise call
                // itself again.
                if (name != event || std::exchange(hasActed, true)) return;
                // The walk may have been in the middle of a selection, which would keep the song
                // from its end.
                player.repeatBarSelection = player.useTicksSelection = false;
                tour.notes();
                action.act(player);
            };
            tour.walk([&] { return hasActed; });
            REQUIRE(hasActed);
            CHECK(player.state() == action.state);
            CHECK(tour.held.empty());
            player.Play();
            // Three frames of 0.14 seconds, each 1.4 seconds of song, pass its end at 4. Several
            // notes fall into one frame, and none may get lost.
            tour.pass(0.42, [] { return 0.14; });
            CHECK(tour.notes() == action.notes);
        }
}

TEST_CASE("a pause or a mute from inside any event loses and doubles nothing") {
    Bandstand band(R"("speed": 10, "metronome": true)");
    band.load(scaleSong());
    std::string words;
    band.player.OnWord.connect([&](const WordText& word) {
        words += word.text;
        band.player.Pause();
    });
    band.inside = [&](const std::string& event) {
        if (event != "pause" && event != "resume" && event != "finished") band.player.Pause();
        // Tick 2880 is where 71 begins. That note has gone out already and counts; 72 is the one
        // that falls silent.
        if (event == "note" && band.player.ticks == 2880) band.player.MuteTrack(1);
    };
    band.player.Play(true);
    // Each turn takes up again what a listener paused. The limit makes a song that is stuck fail
    // the test rather than hang it.
    for (int i = 0; i < 100 && band.player.state() != Finished; ++i) {
        band.player.Continue();
        band.pass(0.02);
    }
    CHECK(band.player.state() == Finished);
    CHECK(band.notes() == Notes{60, 62, 64, 65, 67, 69, 71});
    CHECK(words == "one two three.four five six seven");
}

TEST_CASE("a listener that always answers with what calls it again is cut off") {
    Tour tour;
    for (const std::string& event : allEvents) {
        INFO(event);
        int calls = 0;
        tour.inside = [&](const std::string& name) {
            if (name != event) return;
            // The calls below raise the same event again, from inside itself. This bound turns
            // endless recursion into a failure.
            REQUIRE(++calls < 100'000);
            tour.player.Initialize(scaleSong().write());
            tour.player.Seek(0.4, true, false);
            tour.player.CallUpdate();
        };
        tour.walk([&] { return calls > 0; });
        // The handler refers to `calls`, which ends with this round.
        tour.inside = [](auto&) {};
        tour.player.repeatBarSelection = tour.player.useTicksSelection = false;
    }
}

TEST_CASE("a player that is destroyed from inside any event sends nothing more") {
    for (const std::string& event : allEvents) {
        INFO(event);
        Tour tour;
        bool isDestroyed = false;
        tour.inside = [&](const std::string& name) {
            if (name != event || std::exchange(isDestroyed, true)) return;
            world().destroy(tour.player.object());
            tour.notes();
        };
        tour.walk([&] { return isDestroyed; });
        tour.pass(0.1);
        CHECK(isDestroyed);
        CHECK(tour.notes().empty());
        CHECK(tour.held.empty());
    }
}

TEST_CASE("whatever is done to a player, from inside its events and between them, it plays on afterwards") {
    Tour tour;
    auto& player = tour.player;
    const auto coin = [] { return Random::value() < 0.5; };
    const auto damaged = [] {
        std::string bytes = scaleSong().write();
        bytes[Random::whole(0, int(bytes.size()) - 1)] = char(Random::whole(0, 255));
        return bytes;
    };
    // Goals and settings reach outside what the song has: bars from -1 to 4 where there are 0 and
    // 1, seconds from -1 to 5 where there are four, and tempos and speeds below 0.
    std::vector<std::function<void()>> deeds{
        [&] { player.Play(coin()); },
        [&] { player.Continue(); },
        [&] { player.Pause(); },
        [&] { player.Stop(); },
        [&] { player.SetBar(Random::whole(-1, 4), coin(), coin()); },
        [&] { player.Seek(Random::real(-1, 5), coin(), coin()); },
        [&] { player.Initialize(damaged()); },
        [&] { player.KelvaroIncreaseTotalTicks(100); },
        [&] { player.setState(MidiSeqStates(Random::whole(0, 4))); },
        [&] { player.tempo = Random::real(-10, 300), player.speed = Random::real(-1, 12); },
        [&] { player.useBarSelection = coin(), player.repeatBarSelection = coin(); },
        [&] { player.startBar = Random::whole(-1, 3), player.endBar = Random::whole(-1, 3); },
        [&] { player.repeatTrackOnFinish = coin(), player.SetMuteTrackStatus(1, coin()); },
    };
    tour.inside = [&](auto&) {
        // A deed raises events in which further deeds may follow. The low chance lets such chains
        // die out.
        if (Random::value() < 0.15) Random::pick(deeds)();
    };
    for (int i = 0; i < 3000; ++i) {
        Random::pick(deeds)();
        tour.pass(0.02);
    }

    tour.inside = [](auto&) {};
    // Only the selection and the speed are put back by hand. Tempo and mutes may be left in any
    // state, and loading and playing have to restore them.
    player.useBarSelection = player.repeatBarSelection = false;
    player.speed = 10;
    tour.load(scaleSong());
    tour.notes();
    player.Play();
    // Five seconds of song at speed 10: enough for its end, too short for the repeat that may
    // still be switched on.
    tour.pass(0.5);
    CHECK(tour.notes() == wholeScale);
}
