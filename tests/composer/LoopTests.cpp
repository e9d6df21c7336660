/*
 * Plays the loop of drums, clips and clicks and measures when its notes come, either from the
 * notes sent out or from the sound itself. A test makes its own Studio, sets the stage by taps or
 * direct calls, and moves the clock with `wait` or frame by frame. What a Heard has gathered, or
 * what lies in the clip, is then compared with times worked out from tempo and pages. A page is 8
 * seconds of loop time, so its real length is 8 divided by the tempo. A Heard has to exist before
 * the notes it is to gather.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <cstdlib>

#include "creation/composer/sharing/SharedScenes.h"
#include "engine/files/Files.h"
#include "engine/files/Records.h"
#include "engine/files/Saves.h"
#include "tests/MidiCsv.h"
#include "tests/Sound.h"
#include "tests/band/Heard.h"
#include "tests/composer/Studio.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Key, begin and length, in hundredths of a second of loop time.
using Rung = std::vector<std::array<long, 3>>;

/// Those that begin in the first round after `start`, on the audio clock.
Rung firstRound(const Heard& heard, double start, double length) {
    Rung rung;
    // The 5 ms keep out a note of the next round that comes a hair early: with a length of 8, one
    // at 7.998 belongs to the second round. Notes from before `start` are not dropped but get a
    // negative begin.
    for (const Heard::Note& note : heard.notes)
        if (note.at - start < length - 0.005)
            rung.push_back(
                {note.note, std::lround(100 * (note.at - start)), std::lround(100 * (note.until - note.at))});
    return rung;
}

/// As the loop plays it from its beginning.
Rung listen(Studio& studio) {
    const double length = 8 * studio.player().availablePages;
    studio.player().StartPlaying();
    Heard heard;
    const double start = audio().now() + MidiOut::delay;
    // The extra second lets a note that runs over the end of the loop finish, so that its length
    // is known. What begins in that second is left out by firstRound.
    studio.wait(length + 1);
    studio.player().hardStop();
    return firstRound(heard, start, length);
}

/// To a hundredth, which is as exact as a tune is written down.
bool areAlike(const Rung& one, const Rung& other) {
    // A different number or order of notes is unlike, too. Keys must match exactly, while begins
    // of 790 and 791 pass and 790 and 792 do not.
    return std::ranges::equal(one, other, [](const auto& a, const auto& b) {
        return a[0] == b[0] && std::abs(a[1] - b[1]) <= 1 && std::abs(a[2] - b[2]) <= 1;
    });
}

}  // namespace

TEST_CASE(
    "after ten minutes of uneven frames drums, clips and clicks are still together, and none is missing") {
    Studio studio;
    studio.clearStage();
    studio.taps({"record", "metronome", "choose0/add-wobbin", "takeMarimba"});
    constexpr float tempo = 1.7f;
    studio.player().changeTempo(tempo);
    studio.player().setNewAvailablePages(3);
    studio.stage().kelvaroRhythmBoard->setBeats(8);
    // 3 pages of 6 rows of 8 beats. A page takes 48 places and a beat lasts a second, so second 10
    // is at 1 * 48 + 2 = 50.
    Notes drums(3 * 6 * 8);
    for (int second = 0; second < 24; ++second) {
        drums[second / 8 * 48 + second % 8] = 36;
        studio.stage().addCharacterNote(0, {60, 80, 1, float(second)});
    }
    studio.stage().kelvaroRhythmBoard->setRhythmNotes(drums);
    studio.wait(1);

    // Only the player is stepped: ten minutes of the whole app, with their sound, take too long.
    Heard heard;
    studio.player().StartPlaying();
    // The frame of 0.31 s covers 0.53 s of the loop at this tempo. Notes that sounded only at the
    // frame they fall in would miss the limit of 0.1 ms below.
    const double start = audio().now(), frames[]{1 / 30., 1 / 144., 1 / 60., 0.31, 0.0123};
    audio().setVolume(0);
    for (int frame = 0; audio().now() < start + 600; ++frame) {
        audio().beginFrame(frames[frame % 5]);
        studio.player().onFrame();
        audio().endFrame();
    }
    // Three notes for each second of the loop, the one at 0 included, hence the ceil: 600.2 s are
    // 1020.34 of the loop, which makes 1021 * 3 = 3063 notes.
    REQUIRE(heard.notes.size() == 3 * std::size_t(std::ceil((audio().now() - start) * tempo)));
    double worst = 0;
    for (std::size_t index = 0; index < heard.notes.size(); ++index) {
        // The three notes of a second may come in any order, but not mixed with others: 3, 4 and 5
        // are all due 1 / 1.7 s after the first ones.
        const double due = start + MidiOut::delay + double(index / 3) / tempo;
        worst = std::max(worst, std::abs(heard.notes[index].at - due));
    }
    CHECK(worst < 0.0001);
    // Comes last, as `take` empties the list. 76 falls once in a loop of 24 s: 1020 s begin 43
    // loops, the last at 42 * 24 = 1008.
    CHECK(std::ranges::count(heard.take(), 76) == 43);
}

TEST_CASE("drums, clips and clicks come out of the speakers on their beats, at any frame rate") {
    // LOOP_SECONDS=600 is the whole measurement.
    const char* wanted = std::getenv("LOOP_SECONDS");
    // Has to reach past one stretch of 8 s, or minmax below has no beat to work on.
    const double length = wanted ? std::atof(wanted) : 18;
    constexpr float tempo = 0.7f;
    constexpr int clap = 39, velocity = 60;
    Studio studio;
    KelvaroPerformPlayer& player = studio.player();
    studio.clearStage();
    studio.taps({"record", "choose0/add-wobbin", "takeClap", "metronome"});
    player.changeTempo(tempo);
    player.changeVolume(Perform::drumVolume, velocity);
    player.metronomeMidiNrFirst = player.metronomeMidiNr = clap;
    studio.stage().kelvaroRhythmBoard->setBeats(16);
    // In each second a click, a clip's note and a drum, a quarter of it apart.
    Notes drums(6 * 16);
    for (int second = 0; second < 8; ++second) {
        studio.stage().addCharacterNote(0, {60, velocity, 1, second + 0.25f});
        // With 16 beats to a page a beat is half a second, so the odd ones fall on the half:
        // second 3 is beat 7, at 3.5 s.
        drums[2 * second + 1] = clap;
    }
    studio.stage().kelvaroRhythmBoard->setRhythmNotes(drums);

    for (const std::vector<double>& frames :
         {std::vector{1 / 30.}, std::vector{1 / 60.}, std::vector{1 / 120.},
          std::vector{1 / 30., 1 / 144., 0.051, 0.0123, 1 / 60.}}) {
        studio.wait(2);
        player.StartPlaying();
        const double start = audio().now() + MidiOut::delay;
        std::vector<double> late;  // seconds
        double heardUntil = audio().now();
        for (std::size_t frame = 0; audio().now() < start + length; ++frame) {
            audio().beginFrame(frames[frame % frames.size()]);
            player.onFrame();
            audio().endFrame();
            // The sound is examined in stretches of at least 8 s. A shorter rest at the end is not
            // measured.
            if (audio().now() < heardUntil + 8) continue;
            const auto onsets = Sound(audio().now() - heardUntil).onsets(0.1f);
            const double edge = 0.1, quarter = 0.25 / tempo;
            // Beats within 0.1 s of either end of a stretch are left out, as their onset may be
            // cut there. The first stretch begins before `start`, and `max` keeps it from counting
            // beats below 0.
            for (int beat = int(std::ceil(std::max(heardUntil + edge - start, 0.) / quarter));
                 start + beat * quarter < audio().now() - edge; ++beat) {
                // The last quarter of each second is empty.
                if (beat % 4 == 3) continue;
                const double due = start + beat * quarter - heardUntil;
                // A missing beat finds the next onset instead, at least 0.25 / 0.7 = 0.36 s late,
                // and so breaks the limit below.
                const auto onset = std::ranges::lower_bound(onsets, due - edge / 2);
                REQUIRE(onset != onsets.end());
                late.push_back(*onset - due);
            }
            heardUntil = audio().now();
        }
        player.hardStop();
        // Only the spread counts, so a lateness that all beats share drops out.
        const auto [least, most] = std::ranges::minmax(late);
        MESSAGE(late.size() << " beats within " << 1000 * (most - least) << " ms");
        CHECK(most - least < 0.002);
    }
}

TEST_CASE("a recorded note comes again just one round after the finger, and nothing is left ringing") {
    Studio studio(20);
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "pianoButton"});
    studio.wait(1);
    studio.player().changeTempo(2);
    studio.player().changeVolume(0, 50);
    studio.player().goToPage(1);
    // At tempo 2 a round takes 4 s, so the key goes down 7 s into the loop and up at 9, which is 1
    // s into the next round.
    studio.wait(3.5);
    Heard heard;
    studio.playKey("NoteC2", 1);  // over the end of the loop
    studio.wait(3.1);
    REQUIRE(heard.notes.size() == 2);
    CHECK(std::abs(heard.notes[1].at - heard.notes[0].at - 4) < 0.006);
    CHECK(heard.notes[1].velocity == 35);
    // Since the key went down 4.1 s have passed, so the repeat has just begun and must still
    // sound. After 1.1 s more it has to be over.
    CHECK(heard.held.size() == 1);
    studio.wait(1.1);
    CHECK(heard.held.empty());

    studio.taps({"record", "NoteD2"});
    // On and off are stored apart, so these two are still the first note: `record` has switched
    // recording off before NoteD2.
    CHECK(studio.notesOf(0).size() == 2);
    studio.player().ResetAllCharacterRecordings();
    CHECK(studio.notesOf(0).empty());

    studio.taps({"record"});
    studio.hold(1, "NoteD2");
    studio.wait(0.3);
    studio.taps({"record"});  // while it is held
    REQUIRE(studio.notesOf(0).size() == 2);
    // Stopping the recording has to write the end itself, as the release comes after it.
    CHECK(studio.notesOf(0).back().on == 0);
    studio.release(1);

    for (int t = 0; t < 400; ++t) studio.stage().addCharacterNote(0, {60, 80, 1, float(t) / 100});
    // The clip's own limit decides how many of the 400 went in, so the check compares with that
    // and not with a number.
    const std::size_t full = studio.notesOf(0).size();
    studio.taps({"record", "NoteD2"});
    CHECK(studio.notesOf(0).size() == full);
    studio.see("No more notes fit in here. Take some away with the sponge.");
}

TEST_CASE(
    "what is played over the edges of the loop stays as it was: heard again, saved, loaded, exported, "
    "shared") {
    Studio studio(100);
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "pianoButton"});
    const int pages = 2;
    studio.player().setNewAvailablePages(pages);
    studio.player().goToPage(1);
    const double start = audio().now() + MidiOut::delay, length = 8 * pages;
    const auto playAt = [&](const char* key, double begin, double end) {
        // Each wait is worked out from the clock, so that errors of earlier ones don't add up.
        studio.wait(start + begin - audio().now());
        studio.hold(1, key);
        studio.wait(start + end - audio().now());
        studio.release(1);
    };
    Heard heard;
    playAt("NoteC1", 0.03, 0.4);
    playAt("NoteD1", 7.9, 8.3);  // from page to page
    playAt("NoteE1", 15, 15.3);
    playAt("NoteF1", 15.5, 15.8);
    playAt("NoteG1", 15.95, 16.4);  // a little before the "one"
    // NoteC1 may be back from the next round before NoteG1 ends at 16.4 s. firstRound leaves it
    // out, so five remain.
    const Rung live = firstRound(heard, start, length);
    REQUIRE(live.size() == 5);
    CHECK(std::abs(live.back()[2] - 45) <= 1);

    CHECK(areAlike(listen(studio), live));

    // From here on this is the measure: the loaded and the shared tune must equal it exactly, the
    // exported file to a hundredth.
    const Rung again = listen(studio);
    const auto scene = studio.stage().captureWholeScene();
    studio.taps({"instrument/done", "tunes", "save", "yes", "savedTune/export", "parentalGate/Panel/close"});
    std::vector<long> written;
    const MidiCsv song(files().folder() / "MusicMachine/ZindleTunes.mid");
    for (const MidiCsv::Note& note : song.notes)
        written.push_back(std::lround(double(song.milliseconds(note)) / 10));
    for (std::size_t index = 0; index < again.size(); ++index)
        CHECK(std::abs(written.at(index) - again[index][1]) <= 1);
    studio.taps({"saveLoad/close"});
    studio.clearStage();
    studio.taps({"tunes", "savedTune/load"});
    studio.waitForLoop();
    CHECK(listen(studio) == again);

    studio.clearStage();
    auto theirs = TryDeserializePerformScene(toJson(scene));
    REQUIRE(theirs);
    takeOver(*world().find<PerformFiles>(), *theirs, std::nullopt);
    CHECK(listen(studio) == again);

    // Other pages change no note; one whose end was on a page that is gone ends with the loop.
    studio.taps({"notes", "addPage"});
    Rung longer = listen(studio);
    CHECK(longer == again);
    studio.taps({"removePage", "removePage"});
    const Rung shorter = listen(studio);
    // Only NoteC1 and NoteD1 begin on the page that is left. NoteD1 went from 7.9 to 8.3 s and is
    // now cut at 8: 800 - 790 leaves 10.
    REQUIRE(shorter.size() == 2);
    CHECK(shorter[1] == std::array<long, 3>{again[1][0], again[1][1], 800 - again[1][1]});
}

TEST_CASE("a key that is held as the child turns to something else ends there, and not a round later") {
    Studio studio(20);
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "pianoButton"});
    const auto isShort = [&] {
        // Held for 0.4 s at tempo 1, the note lasts about 40 hundredths. An end written a round of
        // two pages later would make it 1640.
        const auto notes = wholeNotesOf({studio.notesOf(0)});
        return notes.size() == 1 && notes[0].off && notes[0].off->t - notes[0].on.t >= 30 &&
               notes[0].off->t - notes[0].on.t <= 60;
    };
    const auto holdAt = [&](int page) {
        studio.player().setNewAvailablePages(2);
        studio.player().goToPage(page);
        studio.wait(3);
        studio.hold(1, "NoteC1");
        studio.wait(0.4);
    };
    for (const char* other : {"play", "record"}) {
        holdAt(1);
        studio.tap(other);
        studio.release(1);
        CHECK(isShort());
        // The next turn needs an empty clip and a running recording, which the tap has ended.
        studio.player().ResetAllCharacterRecordings();
        studio.player().StartRecording();
    }
    // The key goes down at 11 s, on the page that is then taken away under it.
    holdAt(2);
    studio.player().setNewAvailablePages(1);
    studio.release(1);
    CHECK(isShort());
    studio.player().ResetAllCharacterRecordings();

    holdAt(1);
    // doctest runs the test from its top for each SUBCASE, so each way of leaving has a new Studio
    // and a key held anew.
    SUBCASE("home") { studio.open("PerformScenes"); }
    SUBCASE("the app is closed") { studio.restart(); }
    SUBCASE("the power fails") {
        auto left = studio.stage().captureScene();
        studio.open("PerformScenes");
        // Only the on is left, so the note has no end in the file. It is written after leaving, so
        // that this is the stage `enter` finds.
        left.clips[0].notes.resize(1);
        saves().save("LastStage.json", left);
    }
    studio.enter();
    CHECK(isShort());
    studio.taps({"tunes", "save", "yes", "readyTune/load"});
    studio.missing("askLoad");
}

TEST_CASE("a key that is held for more than a round sounds through all of the next ones") {
    Studio studio(20);
    studio.clearStage();
    studio.taps({"choose0/add-wobbin", "takeTrumpet", "pianoButton"});
    studio.player().changeTempo(3);
    studio.player().goToPage(1);
    studio.wait(1);
    studio.playKey("NoteC1", 3);
    const auto notes = wholeNotesOf({studio.notesOf(0)});
    // 3 s at tempo 3 are 9 s of the loop, more than a round. Taken by the clock alone, a note from
    // 3 to 12 would end at 4 and last one second; it has to end just before its own begin instead.
    // The double brackets are there because doctest can't take && apart.
    REQUIRE((notes.size() == 1 && notes[0].goesRound()));
    CHECK(notes[0].on.t - notes[0].off->t <= 2);
}
