/*
 * Saves, loads, loses and exports tunes in the composer, mostly by the taps a child would make. A
 * tune is compared in two ways: captureScene gives what is on the stage, and listenToOneRound
 * gives the notes that really went out. Between saving and loading, the stage is often cleared or
 * the program restarted, so that a match can come only from the file. FullDisk makes saves fail
 * for the length of a block, and MidiCsv has another program read the exported songs.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <tuple>

#include "engine/files/Files.h"
#include "engine/files/Records.h"
#include "tests/DiskTrouble.h"
#include "tests/MidiCsv.h"
#include "tests/band/Heard.h"
#include "tests/composer/Studio.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Milliseconds, key, velocity and instrument of each note of one round.
auto listenToOneRound(Studio& studio) {
    // Has to listen before the player starts, or the first notes would be missed.
    Heard heard;
    KelvaroPerformPlayer& player = studio.player();
    player.StartPlaying();
    // A page has eight beats and the tempo is in beats per second, so two pages at tempo 3 last 16
    // / 3, about 5.33 seconds. The notes sound later than they are sent by the delay, which is
    // therefore part of the start.
    const double start = audio().now() + MidiOut::delay, length = 8. * player.availablePages / player.tempo;
    studio.wait(length + 0.2);
    std::vector<std::tuple<long, int, int, int>> notes;
    // The wait runs a little beyond the round, so notes of the next one may have been heard; those
    // at its very end or later are dropped. The small addition before rounding keeps times that
    // lie next to half a millisecond from falling to either side.
    for (const Heard::Note& note : heard.notes)
        if (note.at - start < length - 0.001)
            notes.emplace_back(std::lround((note.at - start) * 1000 + 0.01), note.note, note.velocity,
                               midi().out.programOf(note.channel));
    return notes;
}

void saveAs(Studio& studio, const std::string& name) {
    // Fills in the field directly, so the panel with the tunes must be open already for the tap on
    // "save".
    world().find<PerformFiles>()->saveSongInputField->text = name;
    studio.taps({"save"});
}

}  // namespace

TEST_CASE("a band that was made by taps and saved sounds the same after a restart, note for note") {
    Studio studio;
    studio.clearStage();
    studio.taps({"choose0/add-gondu", "takeDrums", "drumsButton", "drum38", "drum42", "instrument/done"});
    studio.taps(
        {"choose1/add-pirla", "takeViolin", "dress", "dressUp/hat", "dressUp/costume", "dressUp/done"});
    studio.taps({"pianoButton", "NoteC2", "NoteE1", "instrument/done"});
    studio.taps({"choose2/add-zorbek", "takeClap", "choose3/add-wobbin", "takeTrumpet"});
    studio.taps(
        {"notes", "major", "key5", "box4-2", "panel/done", "beats", "box1-1", "box4-7", "panel/done", "mix"});
    // Drags the slider to its fast end, which is tempo 3 in the check below, as the next line
    // brings the volume of place 1 to 150.
    studio.drag("mixer/tempo/Slider", "tempo/fast");
    studio.drag("volume1/Slider", "mixer/face2");
    studio.taps({"volume4/Slider", "mixer/done", "tunes", "save"});
    studio.see("Your Zindle Tune is saved!");
    studio.taps({"yes", "saveLoad/close"});
    CHECK(studio.player().tempo == 3);
    CHECK(studio.player().volumes[1] == 150);
    const auto scene = studio.stage().captureScene();
    const auto before = listenToOneRound(studio);
    CHECK(before.size() == 9);
    // An unsaved stage would be there again after the restart. Cleared, it can't pass for the tune
    // that is loaded.
    studio.clearStage();

    studio.restart();
    studio.enter();
    CHECK(studio.stage().selectedPosition() == -1);
    studio.taps({"tunes", "savedTune/load"});
    studio.waitForLoop();
    CHECK(studio.stage().captureScene() == scene);
    // The clapping at place 2 was chosen without playing a note, and loading must not make one up.
    CHECK(studio.notesOf(2).empty());
    CHECK(listenToOneRound(studio) == before);
}

TEST_CASE("what a child leaves on the stage unsaved is there the next time") {
    Studio studio;
    studio.taps({"choose2/add-pirla", "takeFlute"});
    studio.stage().changeHat(1);
    studio.wait(0.1);
    const auto left = studio.stage().captureScene();
    studio.restart();
    studio.enter();
    CHECK(studio.stage().captureScene() == left);
    // Opening a ready tune would replace the child's own stage, so it is asked first, and "no"
    // leaves everything as it was.
    studio.taps({"tunes", "readyTune/load", "askLoad/card/no"});
    CHECK(studio.stage().captureScene() == left);
    studio.taps({"readyTune/load", "askLoad/card/yes"});
    CHECK(studio.stage().captureScene() != left);
    // It was kept aside, as a child may have wanted to keep it.
    studio.taps({"tunes", "savedTune/load"});
    // Nothing of the child's would be lost this time, as the stage holds only the ready tune.
    studio.missing("askLoad");
    CHECK(studio.stage().captureScene() == left);
}

TEST_CASE(
    "a tune that was never saved is kept when another is opened, and not when the child clears the stage") {
    Studio studio;
    // First the start of key 61 at 0.4 with velocity 80, then its end at 0.5 with velocity 0.
    for (const int isOn : {1, 0})
        studio.stage().addCharacterNote(0, {61, 80 * isOn, isOn, 0.5f - 0.1f * isOn});
    const auto tune = studio.stage().captureScene();
    studio.taps({"newTune", "yes", "takeBack"});
    // Clearing the stage makes no file, even though it is taken back afterwards.
    CHECK(files().list("Beats", "").empty());
    {
        const FullDisk full(100);
        studio.taps({"tunes", "readyTune/load", "askLoad/card/yes"});
        studio.see("Your Zindle Tune can't be saved just now. Is the device full?");
        // The tune can't be kept aside on the full disk, so the other one isn't opened and the
        // child loses nothing.
        CHECK(studio.stage().captureScene() == tune);
    }
    studio.taps({"warning/card/yes", "readyTune/load", "askLoad/card/yes"});
    // Once the tune is safely in a file, opening the other one also ends the steps that could be
    // taken back.
    CHECK_FALSE(studio.stage().canTakeBack());
    CHECK(files().list("Beats", "").size() == 1);
    studio.taps({"tunes", "savedTune/load"});
    CHECK(studio.stage().captureScene() == tune);
}

TEST_CASE("a melody that gives way to the one before it is among the tunes") {
    Studio studio;
    studio.taps(
        {"choose2/add-pirla", "takeFlute", "place0/wobbin", "pianoButton", "wipe", "NoteC1", "NoteE1"});
    const auto played = studio.stage().captureScene();
    studio.taps({"takeBack"});
    CHECK(studio.stage().captureScene() != played);
    // Taking back the melody puts the stage as it was before, and what was played goes into a file
    // of its own.
    CHECK(files().list("Beats", "").size() == 1);
    // With the one above, twelve steps are taken back, yet there are only two files: a step
    // doesn't make a tune each time.
    for (int taps = 1; taps < 12; ++taps) studio.stage().takeBack();
    CHECK(files().list("Beats", "").size() == 2);
    studio.open("PerformScenes");
    studio.enter();
    studio.taps({"tunes", "savedTune/load"});
    CHECK(studio.stage().captureScene() == played);
}

TEST_CASE("saving asks before it overwrites, takes no name that is a path, and tells when it fails") {
    Studio studio;
    studio.taps({"tunes"});
    for (const char* name : {"", "  ", "../outside", "a/b", ".hidden"}) {
        saveAs(studio, name);
        studio.taps({"warning/card/yes"});
    }
    CHECK(files().list("Beats", "").empty());
    // This is where "../outside" would have ended up, seen from the folder Beats.
    CHECK_FALSE(files().exists("outside.json"));

    saveAs(studio, "Mine");
    studio.taps({"yes"});
    const auto first = files().read("Beats/Mine.json");
    CHECK(first->starts_with(R"({"sceneName":"Mine","charactersInOrder":[0,1,0,3],)"));
    CHECK(first->ends_with(R"("id":""})"));
    // Changes the tune, so that an overwritten file differs from the first one.
    studio.player().changeTempo(1);
    // The blank at the end doesn't make it another name, so the question must come.
    saveAs(studio, "Mine ");
    studio.see("Zindle Tune with that name already exists, do you want to overwrite?");
    studio.taps({"no"});
    CHECK(files().read("Beats/Mine.json") == first);
    {
        const FullDisk full(100);
        studio.taps({"save", "yes"});
        studio.see("Your Zindle Tune can't be saved just now. Is the device full?");
        // The save was agreed to but failed, and the earlier file must still be whole.
        CHECK(files().read("Beats/Mine.json") == first);
    }
    studio.taps({"yes", "tunes"});
    saveAs(studio, "Mine");
    studio.taps({"yes"});
    CHECK(files().read("Beats/Mine.json")->find(R"("speed":1)") != std::string::npos);
    CHECK(files().read("Beats/Mine.json") != first);
}

TEST_CASE("a file that can't be read is kept aside, and the stage stays as it was") {
    Studio studio;
    const auto before = studio.stage().captureScene();
    // Breaks off inside a name, as a file does that wasn't written to its end.
    files().write("Beats/Torn.json", R"({"pages": 2, "clips": [{"no)");
    studio.taps({"tunes", "savedTune/load"});
    studio.see("Oops! This Zindle Tune can't be opened.");
    CHECK(studio.stage().captureScene() == before);
    CHECK(files().list("Beats", "").size() == 1);
}

TEST_CASE("a tune whose last save was cut short is among the others as it was before") {
    Studio studio;
    const auto scene = studio.stage().captureScene();
    studio.taps({"tunes"});
    saveAs(studio, "Mine");
    studio.taps({"yes", "saveLoad/close"});
    // Leaves the folder as it is when a save stops after the old file was moved away and before
    // the new one took its place.
    REQUIRE(files().rename("Beats/Mine.json", "Beats/Mine.json.previous"));
    studio.clearStage();
    studio.taps({"tunes", "savedTune/load"});
    CHECK(studio.stage().captureScene() == scene);
}

TEST_CASE("another program finds in the exported songs the notes that were heard") {
    Studio studio;
    Kelvaromal& stage = studio.stage();
    // Reads the file afresh at each call, as every export replaces the one before it.
    const auto exported = [] { return MidiCsv(files().folder() / "MusicMachine/ZindleTunes.mid"); };
    studio.player().changeTempo(3);
    studio.player().changeVolume(0, 150);
    // Sorted, so the order of notes that sound together doesn't matter, while a note that occurs
    // twice must do so in both.
    std::multiset<std::pair<long, int>> heard, written;  // at which millisecond which key
    for (const auto& [time, key, velocity, program] : listenToOneRound(studio)) heard.emplace(time, key);
    studio.taps({"tunes", "save", "yes", "savedTune/export"});
    const MidiCsv song = exported();
    REQUIRE(song.isRead);
    for (const MidiCsv::Note& note : song.notes) written.emplace(song.milliseconds(note), note.note);
    CHECK(written == heard);
    // The volume of 150 would lift it further, but 127 is the highest velocity that MIDI has.
    CHECK(song.notes.front().velocity == 127);
    // The bass drum on page 2 is with the tune's note there.
    CHECK(std::ranges::count(song.notes, MidiCsv::Note{2, 7200, 0, 65, 127}) == 1);
    // At 480 ticks to a beat, 7200 is beat 15 counted from 0, the last one of page 2. Channel 9 is
    // the one for drums.
    CHECK(std::ranges::count(song.notes, MidiCsv::Note{6, 7200, 9, 36, 70}) == 1);
    // The file is written at once, but its folder opens only after the gate for adults is passed.
    CHECK(device().openedUrls.empty());
    studio.step("pass-gate");
    CHECK(device().openedUrls.at(0).ends_with("/MusicMachine"));
    studio.see("The MIDI file is ready: " + (files().folder() / "MusicMachine/ZindleTunes.mid").string());
    studio.tap("Ok");

    studio.taps({"saveLoad/close"});
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeDrums", "choose2/add-pirla", "takeFlute"});
    stage.addCharacterNote(0, {40, 70, 1, 0});
    stage.addCharacterNote(2, {72, 80, 1, 1.5f});
    studio.taps({"notes", "exportNotes", "parentalGate/Panel/close", "panel/done"});
    // The flute's note at beat 1.5 lands on tick 720, which is 1.5 times 480. The drum that went
    // in as key 40 comes out as 38.
    CHECK(exported().notes == std::vector<MidiCsv::Note>{{2, 0, 9, 38, 70}, {4, 720, 2, 72, 80}});
    // A million microseconds to a beat is one beat a second. Program 73, counted from 0, is the
    // flute in General MIDI.
    for (const char* line : {"Header, 1, 4, 480", "Tempo, 1000000", "1, 1000, End_track",
                             "Instrument_name_t, \"Flute\"", "Program_c, 2, 73"})
        CHECK_MESSAGE(exported().text.find(line) != std::string::npos, line);

    studio.taps({"record", "beats", "addPage", "page2", "box3-4", "removePage", "exportDrums"});
    // Tick 2280 is beat 4.75, so the only note of the drum export lies within the eight beats of
    // the first page.
    CHECK(exported().notes == std::vector<MidiCsv::Note>{{2, 2280, 9, 42, 90}});
}
