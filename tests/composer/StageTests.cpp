/*
 * Drives the stage as a child would, by taps on named buttons, and as the rest of the app would,
 * by scenes, MIDI messages and direct calls, then reads back clips, drums, places and sounding
 * notes. A test case has its own Studio, and its steps build on one another, so their order
 * matters. Much of it is about taking back: what was erased must return whole, without harm to
 * what came in meanwhile. Clips hold on and off as separate events, so one finished note counts as
 * two in `notesOf`, and their times are in hundredths of a second.
 */
#include <doctest/doctest.h>

#include "courses/musicians/GameHelper.h"
#include "courses/outfit/Outfit.h"
#include "creation/composer/sharing/SharedScenes.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/files/Records.h"
#include "engine/midi/MidiIn.h"
#include "instruments/keyboard/PianoScript.h"
#include "tests/Voice.h"
#include "tests/band/Heard.h"
#include "tests/composer/Studio.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("musicians come, change their instruments and clothes, and go") {
    Studio studio;
    Kelvaromal& stage = studio.stage();
    studio.clearStage();
    studio.taps({"notes"});
    studio.see("Oops! There's no-one on stage. Please pick a band member to start playing.");

    studio.taps({"choose1/add-pirla", "takeFlute", "choose3/add-gondu", "takeDrums"});
    // A musician can be on stage only once: pirla stands at place 1, so place 0 may not offer her.
    CHECK_FALSE(
        world().find<StagePanels>()->newCharacterButtons[0]->child("add-pirla")->get<Button>()->interactable);
    // An empty place is -1 here but 0 in captureScene, where it looks the same as musician 0. Code
    // that has to tell the two apart needs the sync scene.
    CHECK(stage.captureSyncScene().charactersInOrder == Notes{-1, 2, -1, 3});
    CHECK(stage.captureScene().charactersInOrder == Notes{0, 2, 0, 3});

    studio.taps({"drumsButton", "drum49", "instrument/done", "place1/pirla", "pianoButton", "NoteD1",
                 "instrument/done"});
    CHECK(studio.notesOf(3).at(0).m == 49);
    CHECK(studio.notesOf(1).at(0).m == 74);
    studio.taps({"place1/pirla", "takeViolin"});
    // The clip holds keys as they sound, so another instrument moves the notes that are already
    // there: the violin lies an octave below the flute, 74 - 12 = 62.
    CHECK(studio.notesOf(1).at(0).m == 62);

    const Outfit& outfit = *stage.characterAt(1)->object().getBelow<Outfit>();
    for (int step = 0; step < 12; ++step) stage.changeCostume(1);
    stage.changeGlasses(-1);
    CHECK(outfit.shown(BandDressUp::costume) == 1);
    const int lastGlasses = outfit.slots[BandDressUp::glasses].itemCount;
    // A step back goes round to the last pair. Its number is itemCount itself, not one less.
    CHECK(outfit.shown(BandDressUp::glasses) == lastGlasses);
    CHECK(stage.captureScene().charGlasses == Notes{0, 0, lastGlasses, 0});
    stage.previousBackground();
    CHECK(stage.selectedBackground == 3);

    studio.taps({"remove1"});
    // With the selected musician gone, the choice passes to the one who is left.
    CHECK(stage.selectedPosition() == 3);
    // Once removed, pirla can be chosen for another place. She starts there without her old notes,
    // which only `takeBack` would return.
    studio.taps({"choose0/add-pirla"});
    CHECK(studio.notesOf(0).empty());
}

TEST_CASE("the note board writes, replaces and erases notes, and takes in those that were played") {
    Studio studio;
    studio.clearStage();
    studio.taps(
        {"choose0/add-wobbin", "takeMarimba", "notes", "key2", "minor", "box1-3", "box1-3", "box2-1"});
    const auto keys = [&] {
        Notes begun;
        for (const ClipNote& note : wholeNotesOf({studio.notesOf(0)})) begun.push_back(note.on.m);
        return begun;
    };
    // One box holds the whole chord, D, F and A. Tapping it a second time neither doubles nor
    // removes it.
    CHECK(keys() == Notes{62, 65, 69});
    // The third box begins at 2 s, and its notes last 0.8 s.
    CHECK(studio.notesOf(0).front().t == 200);
    CHECK(studio.notesOf(0).back().t == 280);
    studio.see("Dm");

    studio.taps({"minor", "octaveUp", "box1-3"});
    // The single note takes the place of all three keys of the chord, an octave up: 62 + 12 = 74.
    CHECK(keys() == Notes{74});
    const auto playLive = [&] {
        studio.stage().addCharacterNote(0, {60, 70, 1, 4.5f});
        studio.stage().addCharacterNote(0, {60, 0, 0, 6.5f});
    };
    playLive();
    // The played note lasts from 4.5 to 6.5 s, so the sixth box, at 5 s, only touches its middle,
    // yet the note goes whole. In the second turn it is taken back and erased again, with the
    // eraser still chosen. What stays both times is the on and off of 74.
    for (const char* tap : {"eraser", "takeBack"}) {
        studio.taps({tap, "box1-6"});
        CHECK(studio.notesOf(0).size() == 2);
    }
    playLive();
    studio.taps({"tidy"});
    CHECK(keys() == Notes{74, 60});
    // Tidying moves the begin from 4.5 to 5 s and the end along with it, from 6.5 to 7.
    CHECK(studio.notesOf(0).back().t == 700);  // as long as it was
    // The sixth box erases the tidied note. The one at 2 s was under the third box and has to be
    // under the fifth once `boxes` has changed their size, as with half seconds: 4 * 0.5 = 2.
    studio.taps({"box1-6", "boxes", "box1-5"});
    CHECK(studio.notesOf(0).empty());
}

TEST_CASE("what one tap has erased comes back with another, and what was played meanwhile stays") {
    Studio studio;
    // Copies the clip, so that it can be compared after the musician or the notes are gone.
    const auto played = [&](int position) { return KelvaroUserSoundClip{studio.notesOf(position)}; };
    for (const auto& erasing : {std::vector{"remove0"}, std::vector{"place0", "pianoButton", "wipe"}}) {
        const auto before = played(0);
        const int volume = studio.player().volumes[0];
        for (const char* tap : erasing) studio.taps({tap});
        // `remove0` leaves nobody at the place, `wipe` leaves the musician with an empty clip. The
        // first has to be tested before notes are asked for.
        CHECK((!studio.stage().characterAt(0) || studio.notesOf(0).empty()));
        // Played at another place between erasing and taking back. A way back that restored the
        // whole stage would lose it.
        const KelvaroSoundClipNote added{61, 80, 1, 0.33f};
        studio.stage().addCharacterNote(1, added);
        studio.stage().addCharacterNote(1, {61, 0, 0, 0.5f});
        studio.taps({"takeBack"});
        CHECK(played(0) == before);
        CHECK(studio.player().volumes[0] == volume);
        CHECK(std::ranges::count(studio.notesOf(1), added) > 0);
    }
    // Both turns have used up what they erased.
    CHECK_FALSE(studio.stage().canTakeBack());

    const auto tune = studio.stage().captureScene();
    studio.taps({"newTune", "yes", "takeBack"});
    CHECK(studio.stage().captureScene() == tune);
    // The second new tune replaces an empty one, which must not become a step of its own: one tap
    // still leads to the real tune.
    studio.taps({"newTune", "yes", "newTune", "yes", "takeBack"});
    CHECK(studio.stage().captureScene() == tune);
    // A musician who has no notes yet doesn't stand in the way of the old tune, but a drum written
    // on the new one does, as the next check shows.
    studio.taps({"newTune", "yes", "backdrops/done", "choose1/add-wobbin", "takeTrumpet", "takeBack"});
    CHECK(studio.stage().captureScene() == tune);
    studio.taps({"newTune", "yes", "backdrops/done", "beats", "box1-1"});
    CHECK_FALSE(studio.stage().canTakeBack());
}

TEST_CASE("each melody that has left the stage can be had back, whole and alone") {
    Studio studio;
    Kelvaromal& stage = studio.stage();
    // By type of musician, as it lies on the instrument.
    const auto melodies = [&] {
        std::array<Notes, Perform::positions> played;
        const std::vector<KelvaroSoundClipNote> noNotes;
        for (const auto& musician : stage.charArray)
            for (const auto& note : musician ? musician->kelvaroUserSoundClip.notes : noNotes)
                if (note.on) played[musician->charNr].push_back(note.m - musician->pianoInstrumentOffset);
        // Keys are counted from the instrument's offset and sorted by musician, so a melody is
        // known again at another place or on another instrument.
        return played;
    };
    for (int play = 0; play < 60; ++play) {
        CAPTURE(play);
        stage.removeAllCharactersAndRhythm();
        std::set<std::pair<int, Notes>> gone;
        const auto findBack = [&] {
            // Being seen once is enough, but the melody has to match exactly: mixed with other
            // notes it does not count as back.
            for (int type = 0; type < Perform::positions; ++type) gone.erase({type, melodies()[type]});
        };
        for (int step = 0; step < 25; ++step) {
            const auto before = melodies();
            // Two places and three types of musician make them meet often. Four of the eight
            // choices add a note, so there is something to lose.
            const int position = Random::whole(0, 1), what = Random::whole(0, 7);
            stage.selectCharacter(position);
            if (what == 0) stage.removeSelectedCharacterNew(position);
            if (what == 1) studio.player().ResetCharacterRecording();
            if (what == 2 && !gone.empty()) stage.takeBack();
            if (what == 3) stage.instanciateCharacter(Random::whole(0, 2), position);
            if (what >= 4 && stage.characterAt(position)) {
                // Key and time both rise with the step, so notes of one play differ and a melody
                // is in rising order, which `includes` below needs. Notes from steps 4 and 9 are
                // read as 4 and 9.
                const int key = stage.characterAt(position)->pianoInstrumentOffset + step;
                stage.addCharacterNote(position, {key, 80, 1, 0.1f * float(step)});
                stage.addCharacterNote(position, {key, 0, 0, 0.1f * float(step) + 0.05f});
            }
            for (int type = 0; type < Perform::positions; ++type)
                if (!std::ranges::includes(melodies()[type], before[type])) gone.emplace(type, before[type]);
            findBack();
        }
        // One tap for each of the 25 steps has to be enough, and the limit ends the loop if a
        // melody doesn't come back.
        for (int taps = 0; taps < 25 && !gone.empty(); ++taps) {
            stage.takeBack();
            findBack();
        }
        CHECK(gone.empty());
    }
}

TEST_CASE("a page that is added again has its drums, and what went before it can still come back") {
    Studio studio;
    studio.taps({"beats", "addPage", "page2", "box3-4", "panel/done", "remove1", "beats", "removePage",
                 "addPage", "page2", "box3-4", "box5-1"});
    // `addPage` has brought back the drums of page 2 and two more taps have changed them, so
    // taking back must leave the page as it is now.
    const Notes drums = studio.stage().kelvaroRhythmBoard->rhythmNotes(2);
    studio.taps({"takeBack"});
    CHECK(studio.stage().kelvaroRhythmBoard->rhythmNotes(2) == drums);
    CHECK(studio.stage().characterAt(1));
    // The page is back already, so the musician was all there was to take back.
    CHECK_FALSE(world().find<StagePanels>()->takeBackButton->interactable);
}

TEST_CASE("what was taken away comes back a tap at a time, until the child leaves") {
    Studio studio;
    studio.taps({"beats", "addPage", "page2", "box3-4", "panel/done"});
    const auto whole = studio.stage().captureScene();
    const auto takeAway = [&] {
        studio.taps({"beats", "removePage", "panel/done", "remove0", "remove1"});
        return studio.stage().captureScene();
    };
    takeAway();
    // One tap for each thing taken away: the page and the two musicians.
    for (int step = 0; step < 3; ++step) {
        studio.wait(0.5);  // or it is a double tap, which counts once
        studio.taps({"takeBack"});
    }
    CHECK(studio.stage().captureScene() == whole);
    const auto left = takeAway();
    studio.open("PerformScenes");
    studio.enter();
    // The stage is kept as it was left, but not the list of what could be taken back.
    CHECK(studio.stage().captureScene() == left);
    CHECK_FALSE(studio.stage().canTakeBack());
}

TEST_CASE("what others have played stays when the child has back what they took away with it") {
    Studio studio;
    const auto before = studio.stage().captureWholeScene();
    // Stands for the tune as others have changed it: the first melody is gone and the second has
    // one more note. `before` tells takeOver what was here until then, so that the lost melody can
    // be had back.
    auto common = before;
    common.clips[0] = {};
    const KelvaroSoundClipNote added{61, 80, 1, 0.33f};
    common.clips[1].notes.insert(common.clips[1].notes.begin(), added);
    takeOver(*world().find<PerformFiles>(), common, before);
    CHECK(studio.notesOf(0).empty());
    studio.wait(0.1);
    studio.taps({"takeBack"});
    CHECK(studio.notesOf(0) == before.clips[0].notes);
    CHECK(std::ranges::count(studio.notesOf(1), added) == 1);

    // Beside notes that were played since, a whole melody would be heard with them.
    studio.taps({"place0", "pianoButton", "wipe", "NoteC1"});
    // The erased melody can't return while NoteC1 is in the clip. Wiping that makes it the latest
    // thing erased, so the tap below brings its on and off and not the older melody.
    CHECK_FALSE(studio.stage().canTakeBack());
    studio.taps({"wipe", "takeBack"});
    CHECK(studio.notesOf(0).size() == 2);
}

TEST_CASE("who is sent away and comes again, or finds another in their place, has their notes back") {
    // Musician 0 was at place 0. They come back with another instrument, once or twice over, or
    // find somebody else at their place, or stand at another place themselves by then.
    const std::vector<std::vector<const char*>> meanwhiles{
        {"choose0/add-wobbin", "takeFlute"},
        {"choose0/add-wobbin", "takeFlute", "remove0", "takeBack"},
        {"choose0/add-pirla", "takeFlute"},
        {"choose2/add-wobbin", "takeFlute", "choose0/add-pirla", "takeDrums"},
    };
    for (const auto& meanwhile : meanwhiles) {
        CAPTURE(std::string(meanwhile[0]) + meanwhile.back());
        Studio studio;
        const auto played = studio.notesOf(0);
        const auto instrument = studio.stage().characterAt(0)->currentActiveInstrumentName;
        studio.taps({"remove0"});
        for (const char* tap : meanwhile) studio.taps({tap});
        // Taken just before the tap, so that the last check can tell who was moved or replaced by
        // it.
        const auto others = studio.stage().captureSyncScene().charactersInOrder;
        studio.wait(0.5);
        studio.taps({"takeBack"});
        const auto band = studio.stage().captureSyncScene().charactersInOrder;
        // Looks musician 0 up by number, as they may come back at another place. If they are
        // missing, `find` gives the end, which REQUIRE stops before it is used as a place.
        const int place = int(std::ranges::find(band, 0) - band.begin());
        REQUIRE(place < Perform::positions);
        CHECK(studio.notesOf(place) == played);
        CHECK(studio.stage().characterAt(place)->currentActiveInstrumentName == instrument);
        for (int position = 0; position < Perform::positions; ++position)
            if (others[position] != Perform::nobody) CHECK(band[position] == others[position]);
    }
}

TEST_CASE("notes that are held while they are erased come back with an end") {
    Studio studio(20);
    const auto allEnd = [&](int position) {
        // A note without an off would ring on when the loop plays it.
        return std::ranges::all_of(wholeNotesOf({studio.notesOf(position)}),
                                   [](const ClipNote& note) { return note.off.has_value(); });
    };
    studio.stage().selectCharacter(0);
    studio.taps({"pianoButton"});
    studio.hold(1, "NoteC1");
    studio.wait(0.4);
    // The on leaves the clip while the finger is still down, so the release finds no note to end.
    // What is taken back must have an end all the same.
    studio.tap("wipe");
    studio.release(1);
    studio.taps({"takeBack", "instrument/done"});
    CHECK(allEnd(0));

    // Only the on has come, so the end has to be added when the note is erased and brought back.
    studio.stage().addCharacterNote(1, {61, 80, 1, 0.33f});  // by somebody else, on another device
    studio.taps({"remove1", "takeBack"});
    CHECK(allEnd(1));

    studio.stage().selectCharacter(0);
    studio.taps({"pianoButton"});
    const auto before = studio.stage().captureWholeScene();
    // Others have changed to the flute, an octave higher. Offset and notes must move together, as
    // clips hold sounding keys.
    auto common = before;
    common.characterInstruments[0] = int(KelvaroCharacterInstruments::Flute);
    common.instrumentOffsets[0] += 12;
    for (auto& note : common.clips[0].notes) note.m += 12;
    studio.hold(1, "NoteC1");
    studio.wait(0.4);
    takeOver(*world().find<PerformFiles>(), common, before);
    studio.wait(0.2);
    studio.release(1);
    // `before` was captured ahead of the key press, so the two more are the on and off of the held
    // note: the change of instrument in the middle has neither dropped nor split it.
    CHECK(studio.notesOf(0).size() == before.clips[0].notes.size() + 2);
    CHECK(allEnd(0));
}

TEST_CASE("a page that is taken away comes back with its drums and notes") {
    Studio studio;
    studio.clearStage();
    const KelvaroRhythmBoard& board = *studio.stage().kelvaroRhythmBoard;
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "record", "beats", "addPage", "page2", "box3-4"});
    const Notes drums = board.rhythmNotes(2);
    studio.taps({"removePage"});
    CHECK(studio.player().availablePages == 1);
    studio.taps({"takeBack"});
    CHECK(studio.player().availablePages == 2);
    CHECK(board.rhythmNotes(2) == drums);
    // Taps on the drums and another number of boxes in between must not cost the missing page its
    // drums.
    studio.taps({"removePage", "box1-1", "boxes", "takeBack", "box1-1", "addPage"});
    CHECK(board.rhythmNotes(2) == drums);
}

TEST_CASE("notes that come back lie where the musician's new instrument has them") {
    Studio studio;
    studio.clearStage();
    studio.taps({"choose0/add-pirla", "takeFlute", "pianoButton", "NoteD1"});
    const auto played = studio.notesOf(0);
    REQUIRE(played.at(0).m == 74);
    studio.taps({"wipe", "instrument/done", "place0", "takeAcousticGuitarNylon", "takeBack"});
    // Erased on the flute as 74, the note returns two octaves lower for the guitar. Back on the
    // flute it has to be the very same again.
    CHECK(studio.notesOf(0).at(0).m == 50);
    studio.taps({"place0", "takeFlute"});
    CHECK(studio.notesOf(0) == played);
}

TEST_CASE("a MIDI keyboard plays whoever is selected, whatever is open, and once") {
    Studio studio;
    studio.clearStage();
    studio.taps({"choose0/add-gondu", "takeDrums", "choose1/add-wobbin", "takeTrumpet"});
    const auto strike = [&](std::uint8_t key) {
        Heard heard;
        // A note-on with velocity 0 is a note-off in MIDI, and many keyboards end their notes that
        // way. The other kind, 0x80, is tried below.
        for (std::uint8_t velocity : {90, 0}) {
            world().find<MidiIn>()->receive(std::array<std::uint8_t, 3>{0x90, key, velocity});
            studio.wait(0.2);
        }
        CHECK(heard.held.empty());
        return heard.take();
    };
    // Stops the loop, so that only the struck keys are heard.
    studio.player().hardStop();
    CHECK(strike(62) == Notes{62});
    studio.taps({"pianoButton"});
    // One note and not two: with the piano open, the stage and the piano must not both play the
    // key.
    CHECK(strike(62) == Notes{62});
    {
        Heard heard;
        MidiIn& port = *world().find<MidiIn>();
        port.receive(std::array<std::uint8_t, 3>{0x90, 64, 90});
        // The piano closes while the key is down. The note has to sound on and still find its end.
        studio.taps({"instrument/done"});
        CHECK(heard.held.size() == 1);
        port.receive(std::array<std::uint8_t, 3>{0x80, 64, 0});
        studio.wait(0.2);
        CHECK(heard.held.empty());
    }
    studio.taps({"place0"});
    CHECK(strike(42) == Notes{42});
    studio.taps({"record"});
    CHECK(strike(38) == Notes{38});
    // Just 38, as on and off. 42 was struck before `record` and isn't kept.
    CHECK(studio.notesOf(0).size() == 2);
}

TEST_CASE("a new musician is heard, and a new tune has the usual tempo") {
    Studio studio;
    studio.player().changeVolume(0, 0);
    studio.player().changeTempo(3);
    studio.taps({"remove0", "choose0/add-wobbin", "takeTrumpet"});
    // Without this a newcomer would be as silent as the one before, whose volume was 0.
    CHECK(studio.player().volumes[0] == Perform::defaultVolume);
    studio.clearStage();
    CHECK(studio.player().tempo == 1);
}

TEST_CASE("a child who waits while a panel is open hears what to do, but not over music") {
    Studio studio;
    studio.taps({"mix"});
    // The loop is playing, so nothing may be said over it.
    CHECK(saidToWhoWaits(studio) == "");
    studio.taps({"newTune", "yes"});
    CHECK(saidToWhoWaits(studio) == "backdrop");
    studio.taps({"backdrops/done", "mix"});
    CHECK(saidToWhoWaits(studio) == "go-on");
    studio.taps({"mixer/done"});
    CHECK(saidToWhoWaits(studio) == "stage");
}

TEST_CASE("the drum board has pages, follows a drawn finger, and sounds while it is closed") {
    Studio studio;
    studio.clearStage();
    KelvaroRhythmBoard& board = *studio.stage().kelvaroRhythmBoard;
    studio.taps({"record", "beats", "box1-1"});
    const Notes beat = board.rhythmNotes(1);
    // `boxes` changes the number of beats, and with 4 the board is empty: 6 rows of 4 are 24. The
    // drums return with `takeBack`, or when two more taps have gone round to the first number.
    for (const auto& wayBack : {std::vector{"takeBack"}, std::vector{"boxes", "boxes"}}) {
        studio.taps({"boxes"});
        CHECK(board.rhythmNotes(1) == Notes(24));
        for (const char* tap : wayBack) studio.taps({tap});
        CHECK(board.rhythmNotes(1) == beat);
    }
    studio.taps({"boxes"});
    REQUIRE(board.beats == 4);

    // Drawn from one box to the next without lifting, the finger has to fill both.
    studio.hold(1, "box2-1");
    studio.move(1, "box2-2");
    studio.release(1);
    studio.taps({"addPage", "page2", "box5-4", "winter", "panel/done"});
    Heard heard;
    studio.player().changeTempo(3);
    studio.player().StartPlaying();
    studio.wait(5);
    // Two pages at tempo 3 take 16 / 3 = 5.3 s, so 5 s are not quite one round. The drum in the
    // fourth box of page 2 is due at (8 + 6) / 3 = 4.7 s and just comes in.
    CHECK(heard.take() == Notes{38, 38, 84});
    CHECK(studio.player().currentPage == 2);
    board.removePage();
    // The second call finds a single page, and that one has to stay. The loop was on the page that
    // went, so its time starts again from 0.
    board.removePage();
    CHECK(studio.player().availablePages == 1);
    CHECK(studio.player().performTimer == 0);
}

TEST_CASE("a scene from outside is taken over, whatever it holds") {
    Studio studio;
    Kelvaromal& stage = studio.stage();
    auto scene = stage.captureSyncScene();
    const auto tune = studio.notesOf(0);
    // The musicians change places while the clips aren't part of this scene, so place 0 must keep
    // its tune.
    std::swap(scene.charactersInOrder[1], scene.charactersInOrder[3]);
    scene.rhythmNotes[0] = 0;
    scene.speed = 2;
    stage.OnSyncScene(scene);
    CHECK(stage.captureSyncScene() == scene);
    CHECK(studio.notesOf(0) == tune);

    // Has to be read without failure: it is the stage that sorts out what makes no sense, not the
    // reader.
    REQUIRE(fromJson(
        R"({"charactersInOrder": [2, 2, 7, 1, 1], "characterInstruments": [99, -5, 0, 23], "pages": 2147483647,
        "speed": 1e30, "rhythmBeats": 0, "seqBeats": -3, "background": 2147483647, "charHats": [500], "rhythmNotes": [300, -1],
        "instrumentOffsets": [2147483647], "characterVolume": [-1, 99999], "clips": [
        {"notes": [{"m": 500, "v": 90, "on": 1, "t": 5}, {"m": 60, "on": 1, "t": -2}, {"m": -7, "v": 9, "on": 1, "n": "?"}]},
        {"notes": [{}]}, {"notes": [{}]}, {"notes": [{}]}, {"notes": [{}]}]})",
        scene));
    stage.OnSyncScene(scene);
    // The second 2 is on stage already and there is no musician 7, so both places stay empty. The
    // fifth entry is beyond the four places.
    CHECK(stage.captureSyncScene().charactersInOrder == Notes{2, -1, -1, 1});
    // Opens what works with pages, beats and clips, to show that the odd values have left them
    // usable.
    studio.taps({"notes", "play", "panel/done", "beats", "box1-1"});
}

TEST_CASE("of another's tune that is taken over no drum comes back that was here before") {
    Studio studio;
    KelvaroRhythmBoard& board = *studio.stage().kelvaroRhythmBoard;
    board.setBeats(16);
    // This drum belongs to 16 beats. The board remembers drums for other numbers of beats, which
    // is what must not outlive the change of tune.
    board.tap(0, 0);
    auto theirs = studio.stage().captureWholeScene();
    theirs.id = "theirs";
    theirs.rhythmBeats = 4;
    // Has to fit the 4 beats and the number of pages, or the board would get too few places or too
    // many.
    theirs.rhythmNotes.assign(theirs.pages * Perform::drumRows * 4, 0);
    takeOver(*world().find<PerformFiles>(), theirs, std::nullopt);
    CHECK(board.beats == 4);
    board.setBeats(16);
    CHECK(board.isSilent());
}

TEST_CASE("the loop bar shows a note in its colour") {
    Studio studio;
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet"});
    studio.stage().addCharacterNote(0, {64, 80, 1, 1});
    studio.wait(0.1);
    // Marks that aren't in use can lie in the track as well, so only an active one counts.
    const SceneObject& track = *world().findByName("track");
    const auto isShown = [](auto& mark) { return mark->name == "note" && mark->isActive(); };
    const auto mark = std::ranges::find_if(track.children(), isShown);
    REQUIRE(mark != track.children().end());
    // Copied before the note board opens, as only then can the colour of its key be found. key4 is
    // 64, as key2 is 62.
    const Color shown = (*mark)->get<Graphic>()->color;
    studio.taps({"notes"});
    CHECK(shown == world().findByName("key4")->get<Graphic>()->color);
}

TEST_CASE("a musician shows a song, and the loop takes over again") {
    Studio studio;
    // Keeps the latest value for each pair. The callback holds it by reference, so it has to be
    // declared before `listener` and outlive it.
    std::map<std::pair<int, int>, int> mix;  // by channel and controller
    Object listener;
    midi().out.onMessage.connect(listener, [&](ShortMessage message) {
        if (message.data1 == MidiController::volume || message.data1 == MidiController::pan)
            if (message.command == MidiCommand::ControlChange)
                mix[{message.channel, message.data1}] = message.data2;
    });
    studio.taps({"pianoButton", "demo"});
    Heard heard;
    // Gives the song up to 30 s to sound three notes, and goes on as soon as it has.
    for (int tries = 0; tries < 100 && heard.notes.size() < 3; ++tries) studio.wait(0.3);
    CHECK(heard.notes.size() >= 3);
    CHECK_FALSE(studio.player().isRunning());
    studio.taps({"demo"});
    CHECK(studio.player().isRecording());  // as before
    for (const auto& [what, value] : mix)
        CHECK(value == (what.second == MidiController::volume ? 100 : 64));  // as if no song had been
    for (int position = 0; position < Perform::positions; ++position) {
        // A song may have changed the channels' programs. A tap makes each musician sound, after
        // which the channel must have their own instrument again. Percussion is left out of the
        // comparison.
        studio.stage().kelvaroSequencerBoard->tap(position, 7);
        const CharacterScript* musician = studio.stage().characterAt(position);
        if (musician && !isPercussion(musician->currentActiveInstrumentName))
            CHECK(midi().out.programOf(musician->charNr) ==
                  Util::GameHelper::InstrumentToProgramEnum(musician->currentActiveInstrumentName));
    }
    studio.taps({"play"});
    studio.wait(0.5);  // or it is a double tap
    studio.taps({"play"});
    // Drops the song's and the loop's notes, so that what follows shows whether the loop has
    // really stopped.
    heard.take();
    studio.wait(2);
    CHECK(heard.notes.empty());
    CHECK(studio.player().selectedCharacter()->characterIsSelected);
    studio.taps({"record", "demo"});
    // Empties the log, so that only lines from leaving in the middle of a song are judged.
    takeLogLines();
    studio.open("PerformScenes");
    for (const auto& line : takeLogLines()) CHECK_MESSAGE(line.level < LogLevel::Error, line.text);
}

TEST_CASE("who plays isn't interrupted by what others change on the stage") {
    Studio studio(20);
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "pianoButton", "higher"});
    studio.stage().kelvaroPerform->goToPage(1);
    const int offset = studio.stage().pianoScript->pianoOffset;
    studio.hold(1, "NoteC1");
    studio.wait(0.5);
    // Captured while the key is down, then changed as if somebody else had put a musician on place
    // 2 and chosen another background.
    auto scene = studio.stage().captureWholeScene();
    scene.charactersInOrder[2] = 1;
    scene.background = 2;
    studio.stage().OnSyncScene(scene.asFile());
    CHECK(studio.stage().characterAt(2));
    studio.wait(0.5);
    studio.release(1);
    studio.wait(0.1);
    CHECK(studio.stage().selectedPosition() == 0);
    CHECK(studio.stage().pianoScript->pianoOffset == offset);
    REQUIRE(studio.notesOf(0).size() == 2);
    // Half a second before the change and half after it make 100 hundredths. A note cut by the
    // scene would last about 50, and one struck anew would leave four events.
    CHECK(std::abs(studio.notesOf(0)[1].t - studio.notesOf(0)[0].t - 100) < 10);
}
