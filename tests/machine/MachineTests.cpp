/*
 * Tests the music machine through its screen: pieces are dragged into the grid, songs saved and
 * opened, and the result compared with the grid, the files and the notes at the MIDI output. The
 * fixture enters the machine for each test, and an opening tune is then already playing. After
 * restart a test must call enter again before it can go on. Buttons and slots count from 1 while
 * pages, channels and slots in the code count from 0, so channel2 is channels[1] and slot16 is
 * index 15.
 */
#include <doctest/doctest.h>

#include <thread>

#include "creation/machine/MachineNotation.h"
#include "creation/machine/MusicMachine.h"
#include "engine/files/Files.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "engine/ui/forms/InputField.h"
#include "notation/nodes/Note.h"
#include "tests/DiskTrouble.h"
#include "tests/MidiCsv.h"
#include "tests/Voice.h"
#include "tests/band/Heard.h"
#include "tests/play.h"

using namespace engine;
using namespace Kelvaro;

namespace {

struct AtTheMachine : Play {
    using Notes = std::vector<std::pair<int, int>>;  // track and key

    AtTheMachine() : Play({.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = 20}) {
        enter();
    }

    void enter() {
        open("KelvaroMusicMachine");
        wait(0.5);
    }
    MusicMachine& machine() { return *world().find<MusicMachine>(); }
    void steps(std::initializer_list<const char*> lines) {
        for (const char* line : lines) step(line);
    }
    // Gives the notes that begin within the given seconds after the tap, in the order heard. The
    // tap has to start the tune, so the machine must be silent beforehand.
    Notes listen(double seconds) {
        Notes heard;
        wait(1.2);
        // Declared after the list that the handler writes to, so it is destroyed before it.
        Object listener;
        midi().out.onMessage.connect(listener, [&](ShortMessage message) {
            if (message.isNoteOn()) heard.emplace_back(message.channel, message.data1);
        });
        tap("play");
        wait(seconds);
        return heard;
    }
    // Sets the text without typing. A new valid name leads back to the grid, while a refused one
    // leaves the shelf open and a taken one brings up a question.
    void saveAs(const std::string& name) {
        tap("showSongs");
        world().find<InputField>()->text = name;
        tap("save");
    }
};

/// The notes of a file as another program reads them.
AtTheMachine::Notes notesByMidicsv(const std::filesystem::path& file) {
    AtTheMachine::Notes notes;
    // The file has one more track in front, so its track 2 holds what is heard on channel 1. Less
    // one, the two lists can be compared directly.
    for (const MidiCsv::Note& note : MidiCsv(file).notes) notes.emplace_back(note.track - 1, note.note);
    return notes;
}

}  // namespace

TEST_CASE_FIXTURE(AtTheMachine, "a tune on four channels is heard, saved, and the same after a restart") {
    CHECK(machine().isPlaying());
    // Each channel gets another length and colour. The last note is on the second page, so the
    // tune has to run across both.
    steps({"tap clear", "tap yes", "tap advanced", "drag eighths slot1", "drag colourE slot1", "tap channel2",
           "tap swap", "drag quarter slot2", "drag colourF slot2", "drag sharp slot2", "tap channel3",
           "drag half slot4", "drag colourG slot3", "tap channel4", "tap page2", "drag quarter slot1",
           "drag colourA slot1"});
    // The eighths are one piece but two notes, hence 64 twice. 66 is the F raised by the sharp.
    const Notes wanted{{1, 64}, {1, 64}, {2, 66}, {3, 55}, {4, 81}};
    CHECK(listen(13) == wanted);
    CHECK(machine().currentPage() == 1);
    CHECK_FALSE(machine().isPlaying());

    saveAs("Ida 1");
    CHECK(notesByMidicsv(files().folder() / "MusicMachine/Ida 1.mid.bytes") == wanted);

    restart();
    enter();
    // The machine keeps its grid in a file of its own, which must not be offered as a song.
    steps({"tap showSongs", "missing MusicMachine_Internal", "tap \"Ida 1\"", "wait 1.2", "see channel4"});
    CHECK(listen(13) == wanted);
    // The instrument chosen with swap is saved with the song and must be back on the second
    // channel.
    CHECK(midi().out.programOf(2) == 56);
}

TEST_CASE_FIXTURE(AtTheMachine, "saving asks before it overwrites, and refuses what isn't a song or a name") {
    const std::string path = "MusicMachine/one.mid.bytes";
    saveAs("one");
    const auto first = files().read(path);
    // Without this, two failed reads would be equal and the comparison below would pass for
    // nothing.
    REQUIRE(first);
    drag("colourB", "slot1");
    // The spaces around the name are dropped, so this is the same song and the machine has to ask.
    saveAs(" one ");
    tap("no");
    CHECK(files().read(path) == first);
    steps({"tap save", "tap yes", "see play"});
    CHECK(files().read(path) != first);

    // These would leave the folder, need a folder below it, have no name, or overwrite the
    // machine's own file.
    for (const char* name : {"../out", "a/b", "", "MusicMachine_Internal"}) {
        saveAs(name);
        see("shelf");
        tap("home");
    }
    CHECK(files().list("MusicMachine", ".mid.bytes").size() == 2);

    // From the tenth on a child would look for the newest among the oldest.
    for (const char* name : {"My song 10", "My song 9"}) saveAs(name);
    tap("showSongs");
    // Sorted as plain text, 10 would come before 9. The number has to be compared as a number.
    CHECK(placeOf("My song 9").min.x < placeOf("My song 10").min.x);
    tap("home");
    // This is where "../out" would have ended up.
    CHECK_FALSE(files().exists("out.mid.bytes"));

    steps({"tap clear", "tap yes"});
    // An empty grid can't be saved, and the message offers nothing to decide. Deleting does ask,
    // and the first answer, no, must leave the song there for the second try.
    saveAs("empty");
    steps({"see \"Creation has no music notes\"", "missing no", "tap yes", "tap one/delete", "tap no",
           "tap one/delete", "tap yes", "missing one"});
    CHECK_FALSE(files().exists(path));
}

TEST_CASE_FIXTURE(AtTheMachine,
                  "what a child leaves in the grid is there the next time, and isn't replaced unasked") {
    steps({"drag colourB slot1", "drag quarter slot16"});
    const Machine::Tune left = machine().tune();
    // Long enough for the grid to be written by itself. The file is read before the restart, so it
    // can't owe its content to the program closing.
    wait(2.5);
    // Even if the power fails now.
    CHECK(files().read("MusicMachine/MusicMachine_Internal.mid.bytes") == machine().midiFileBytes());
    restart();
    enter();
    CHECK(machine().tune().channels[0][0] == left.channels[0][0]);
    // A length without a colour is a clap, and it has to survive in the last slot too.
    CHECK(machine().tune().channels[0][15].isClapped());
    // Waits to see that no opening tune takes the place of the child's grid, and then that no
    // leaves it alone.
    steps({"wait 12", "tap showSongs", "tap twinkle", "tap no", "tap home", "see slot1"});
    CHECK(machine().tune().channels[0][0] == left.channels[0][0]);
    steps({"tap showSongs", "tap twinkle", "tap yes", "wait 1.2"});
    CHECK(machine().tune().channels[0][0] != left.channels[0][0]);
    // Whoever meant the other answer finds it among the songs.
    steps({"tap showSongs", "tap \"My song 1\"", "wait 1.2"});
    CHECK(machine().tune().channels[0][0] == left.channels[0][0]);
    steps({"tap showSongs", "missing \"My song 3\"", "tap home"});
    // What the broom takes isn't kept.
    steps({"drag colourE slot1", "tap clear", "tap yes", "tap showSongs", "missing \"My song 3\""});
    // It isn't lost where its song has been deleted meanwhile.
    steps({"tap \"My song 1\"", "wait 1.2", "tap showSongs", "tap \"My song 1/delete\"", "tap yes",
           "tap buns", "tap yes", "wait 1.2", "tap showSongs", "tap \"My song 1\""});
}

TEST_CASE_FIXTURE(
    AtTheMachine,
    "a tune opens where its first notes are, and only one from the list has rests in its gaps") {
    // Both count from 0: isAt(1, 2) is the second page and third channel.
    const auto isAt = [&](int page, int channel) {
        return machine().currentPage() == page && machine().currentChannel() == channel;
    };
    steps({"tap clear", "tap yes", "tap advanced", "tap channel3", "tap page2", "drag quarter slot2",
           "drag quarter slot5"});
    const Machine::Tune left = machine().tune();
    restart();
    enter();
    wait(2);  // in which the opening tune would begin
    CHECK(isAt(1, 2));
    // The gap between slots 2 and 5 must come back as a gap. If rests were put in, the tunes would
    // differ.
    CHECK(machine().tune() == left);

    steps({"tap channel2", "tap page1", "drag quarter slot4"});
    saveAs("mine");
    // Moves to an empty first channel, so that the position checked next has to come from the
    // song.
    steps({"tap clear", "tap yes", "tap channel1", "tap showSongs", "tap mine", "wait 1.2"});
    // The song has notes on channel 3, page 2, and on channel 2, page 1. The earlier page decides.
    CHECK(isAt(0, 1));
    // The first note on this channel is in slot 4, so the slots before it are filled with rests.
    CHECK(machine().tune().channels[1][0].rhythm.isRest);
}

TEST_CASE_FIXTURE(AtTheMachine, "another instrument or tempo isn't lost to another song either") {
    // An untouched song gives way to the next without a question. Only swap makes this one worth
    // keeping.
    steps({"tap showSongs", "tap twinkle", "wait 1.2", "tap showSongs", "tap buns", "wait 1.2", "tap swap"});
    const auto instrument = machine().activeInstrument().voicing().program;
    restart();
    enter();
    steps({"tap showSongs", "tap twinkle", "see yes", "tap yes", "wait 1.2"});
    // The value is set in code, so the slider's handler has to be called as well.
    machine().tempoSlider->value = 41;
    machine().changeTempoSlider();
    // Yes puts the changed tune away as the next free "My song". The instrument was kept as number
    // 1, and the tempo becomes number 2.
    steps({"tap showSongs", "tap buns", "tap yes", "wait 1.2", "tap showSongs", "tap \"My song 1\"",
           "wait 1.2"});
    CHECK(machine().activeInstrument().voicing().program == instrument);
    steps({"tap showSongs", "tap \"My song 2\"", "wait 1.2"});
    CHECK(machine().tempoSlider->value == 41);
}

TEST_CASE_FIXTURE(AtTheMachine, "what couldn't be written on a full disk is written once there is room") {
    {
        // The disk is full only within this block, which lasts long enough for an attempt at
        // writing to fail.
        const FullDisk full(100);
        step("drag colourB slot1");
        wait(3);
    }
    const Machine::Slot left = machine().tune().channels[0][0];
    wait(6);
    // This lets real time pass without running a frame, so that work beside the frames can finish
    // before the next wait.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    wait(1);
    CHECK(files().read("MusicMachine/MusicMachine_Internal.mid.bytes") == machine().midiFileBytes());
    restart();
    enter();
    CHECK(machine().tune().channels[0][0] == left);
}

TEST_CASE_FIXTURE(AtTheMachine, "with the band switched off an instrument is shown that is heard") {
    // The third channel is shown but empty when advanced mode ends, so the view has to move to the
    // second, which has a note.
    steps({"tap clear", "tap yes", "tap advanced", "tap channel2", "drag quarter slot2", "tap channel3",
           "tap advanced"});
    CHECK(machine().currentChannel() == 1);
    // Now the third channel has a note and stays. The second page can't be reached without
    // advanced mode, so the view returns to the first.
    steps({"wait 0.5", "tap advanced", "tap channel3", "drag quarter slot5", "tap page2", "tap advanced"});
    CHECK(machine().currentChannel() == 2);
    CHECK(machine().currentPage() == 0);
}

TEST_CASE_FIXTURE(AtTheMachine, "a damaged song leaves the grid as it was") {
    // It begins like a MIDI file but can't be read as one, so the failure comes only while the
    // song is being opened.
    files().write("MusicMachine/broken.mid.bytes", "MThd and then nothing");
    const Machine::Tune before = machine().tune();
    steps({"tap showSongs", "tap broken", "wait 1.2", "see \"This song could not be opened\"", "tap yes"});
    CHECK(machine().tune() == before);
}

TEST_CASE_FIXTURE(AtTheMachine,
                  "without advanced mode one page is played, and 3/4 has twelve slots and no whole note") {
    steps({"tap showSongs", "tap twinkle", "wait 1.2", "see page4", "tap advanced", "missing page4"});
    // All four pages would give more than the 14 notes of the one that is left.
    CHECK(listen(14).size() == 14);
    CHECK_FALSE(machine().isPlaying());

    steps({"tap time", "tap yes", "see slot12", "missing slot13", "missing whole"});
    // Changing the time empties the grid, which is why it asks first.
    CHECK_FALSE(machine().tune().hasBeats());
}

TEST_CASE_FIXTURE(AtTheMachine, "a note gets the length that is dropped on it, wherever in its field") {
    resize(1280, 720);
    // Drops each piece near the left edge, in the middle and near the right edge of the field. The
    // result must be the same.
    for (const float share : {0.1f, 0.5f, 0.9f}) {
        steps({"tap clear", "tap yes", "drag colourE slot1", "drag colourC slot5", "drag colourE slot6",
               "drag colourC slot11", "drag colourE slot12", "drag colourC slot14", "drag colourE slot15"});
        for (const auto& [piece, slot] :
             {std::pair{"half", "slot1"}, {"half", "slot6"}, {"half", "slot12"}, {"whole", "slot15"}}) {
            const Rect field = placeOf(slot);
            hold(1, piece);
            move(1, field.min + field.size * Vec2(share, 0.5f));
            release(1);
        }
        std::string grid;
        const Machine::Channel& channel = machine().tune().channels[0];
        // A note is written as its colour and width, a slot it covers as a dash and a free one as
        // a dot.
        for (int slot = 0; slot < Machine::slotsPerPage; ++slot)
            if (const Machine::Slot& held = channel[slot]; held.noteValueSet)
                grid += (held.noteValue == 0 ? "C" : "E") + std::to_string(held.rhythm.width());
            else
                grid += channel.isCovered(slot) ? "-" : ".";
        // A note that doesn't fit moves back and keeps the colour it was dropped on. The half from
        // slot 12 takes 11 and 12, and the whole from slot 15 takes 13 to 16; the C notes in 11
        // and 14 give way.
        CHECK(grid == "E2-..C1E2-...E2-E4---");
    }
}

TEST_CASE_FIXTURE(AtTheMachine, "a child who taps again before anything is heard still gets the tune") {
    // The second tap comes 0.7 seconds after the first, before the first note, and must not count
    // as stop. The tap after that does.
    steps({"drag colourE slot1", "wait 1", "tap play", "wait 0.7", "tap play", "wait 1"});
    CHECK(machine().isPlaying());
    tap("play");
    CHECK_FALSE(machine().isPlaying());
}

TEST_CASE_FIXTURE(AtTheMachine, "a tap that slips off a piece of the palette changes no note beside it") {
    resize(1280, 720);
    wait(0.1);
    const Rect piece = placeOf("eighths/face");
    // The finger goes down 10 inside the right edge and moves 21, so it lets go 11 outside.
    const Vec2 edge(piece.max().x - 10, piece.center().y);
    hold(1, placeName(edge));
    move(1, edge + Vec2(21, 0));
    release(1);
    CHECK(machine().isPlaying());  // a new note ends that
}

TEST_CASE_FIXTURE(AtTheMachine, "two children take the same piece at once") {
    steps({"tap clear", "tap yes", "use touch"});
    // Both fingers hold the piece before either lets go, so each needs a drag of its own.
    hold(1, "quarter");
    move(1, "slot2");
    hold(2, "quarter");
    move(2, "slot5");
    release(1);
    release(2);
    const Machine::Channel& grid = machine().tune().channels[0];
    // The inner brackets are needed because doctest can't take an expression with && apart.
    CHECK((grid[1].hasBeats() && grid[4].hasBeats()));
}

TEST_CASE_FIXTURE(AtTheMachine, "the channel that is shown is engraved and played") {
    tap("showNotation");
    int heard = 0;
    Object listener;
    midi().out.onMessage.connect(listener, [&](ShortMessage message) { heard += message.isNoteOn(); });
    // Engraving takes a while, so this looks for notes for up to ten seconds.
    for (int i = 0; i < 100 && world().findAll<Notation::Note>().empty(); ++i) wait(0.1);
    CHECK(world().findAll<Notation::Note>().size() == 8);
    wait(6);
    CHECK(heard == 8);
    wait(3);
    // After the last note the notation goes back to its start, ready to be played again.
    CHECK(world().find<Notation::NotationController>()->positionTicks == 0);
    press("escape");
    see("slot1");
}

TEST_CASE_FIXTURE(AtTheMachine,
                  "a child who waits at the notation hears how to play it again, once it is over") {
    steps({"tap showSongs", "tap twinkle", "wait 1.5", "tap showNotation"});
    const double began = Time::now;
    CHECK(saidToWhoWaits(*this, 60) == "play");
    // The hint must come neither at once nor during the tune, but only after some 29 seconds.
    CHECK(Time::now > began + 29);
}

TEST_CASE_FIXTURE(AtTheMachine, "the notation sounds as the grid does: as fast, and on the same instrument") {
    // The first tap ends the opening tune, so that the tap in listenTo starts the grid anew.
    steps({"tap play", "tap advanced", "tap swap"});
    machine().tempoSlider->value = 41;
    machine().changeTempoSlider();
    const auto listenTo = [&](const char* button) {
        Heard heard;
        tap(button);
        // Waits up to 30 seconds for six notes. If fewer come, resize fills up with zeros and the
        // comparison fails.
        for (int i = 0; i < 300 && heard.notes.size() < 6; ++i) wait(0.1);
        std::vector<std::array<long, 3>> notes;  // milliseconds since the first, key and instrument
        for (const Heard::Note& note : heard.notes)
            notes.push_back({std::lround(1000 * (note.at - heard.notes[0].at)), note.note,
                             midi().out.programOf(note.channel)});
        notes.resize(6);
        return notes;
    };
    const auto grid = listenTo("play");
    // Makes sure that swap chose something other than program 0, or equal instruments would prove
    // little.
    CHECK(grid[0][2] != 0);
    CHECK(grid[1][0] == 1098);
    // Time, key and instrument of the first six notes must agree to the millisecond.
    CHECK(listenTo("showNotation") == grid);
}
