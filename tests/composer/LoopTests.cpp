#include <doctest/doctest.h>

#include <cmath>

#include "tests/Sound.h"
#include "tests/band/Heard.h"
#include "tests/composer/Studio.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE(
    "after ten minutes of uneven frames drums, clips and clicks are still together, and none is missing") {
    Studio studio;
    studio.clearStage();
    studio.taps({"record", "metronome", "add0-wobbin", "takeMarimba"});
    constexpr float tempo = 1.7f;
    studio.player().changeTempo(tempo);
    studio.player().setNewAvailablePages(3);
    studio.stage().kelvaroRhythmBoard->setBeats(8);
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
    const double start = audio().now(), frames[]{1 / 30., 1 / 144., 1 / 60., 0.31, 0.0123};
    audio().setVolume(0);
    for (int frame = 0; audio().now() < start + 600; ++frame) {
        audio().beginFrame(frames[frame % 5]);
        studio.player().onFrame();
        audio().endFrame();
    }
    REQUIRE(heard.notes.size() == 3 * std::size_t(std::ceil((audio().now() - start) * tempo)));
    double worst = 0;
    for (std::size_t index = 0; index < heard.notes.size(); ++index) {
        const double due = start + MidiOut::delay + double(index / 3) / tempo;
        worst = std::max(worst, std::abs(heard.notes[index].at - due));
    }
    CHECK(worst < 0.0001);
    CHECK(std::ranges::count(heard.take(), 76) == 43);
}

TEST_CASE("drums, a clapper and clicks come out of the speakers on one beat, at any frame rate") {
    for (int framesPerSecond : {30, 47}) {
        Studio studio(framesPerSecond);
        studio.clearStage();
        studio.taps({"record", "add0-wobbin", "takeClap"});
        studio.player().changeTempo(3);
        studio.stage().kelvaroRhythmBoard->setBeats(8);
        // Each of the three by itself, over the end of the loop: where it is heard after the start.
        const auto checkHeard = [&] {
            studio.wait(1.5);
            studio.player().StartPlaying();
            const double start = audio().now();
            studio.wait(3);
            const auto onsets = Sound(audio().now() - start).onsets(0.02f);
            studio.player().hardStop();
            const auto again = std::ranges::lower_bound(onsets, 8 / 3. + 0.05);
            REQUIRE(again != onsets.end());
            CHECK(std::abs(*again - onsets[0] - 8 / 3.) < 0.001);
            return *again;
        };
        studio.stage().addCharacterNote(0, {60, 100, 1, 0});
        const double clip = checkHeard();
        studio.stage().clearClip(0);
        studio.stage().kelvaroRhythmBoard->setRhythmNotes({39});
        CHECK(std::abs(checkHeard() - clip) < 0.001);
        studio.stage().kelvaroRhythmBoard->setRhythmNotes({});
        studio.player().metronomeMidiNrFirst = 39;
        studio.player().metronomeMidiNr = 0;
        studio.player().enableMetronome();
        CHECK(std::abs(checkHeard() - clip) < 0.001);
    }
}

TEST_CASE("a recorded note comes again just one round after the finger, and nothing is left ringing") {
    Studio studio(20);
    studio.clearStage();
    studio.taps({"add0-wobbin", "takeTrumpet", "pianoButton"});
    studio.wait(1);
    studio.player().changeTempo(2);
    studio.player().changeVolume(0, 50);
    studio.player().goToPage(1);
    studio.wait(3.5);
    Heard heard;
    studio.playKey("NoteC2", 1);  // over the end of the loop
    studio.wait(3.1);
    REQUIRE(heard.notes.size() == 2);
    CHECK(std::abs(heard.notes[1].at - heard.notes[0].at - 4) < 0.006);
    CHECK(heard.notes[1].velocity == 35);
    CHECK(heard.held.size() == 1);
    studio.wait(0.6);
    CHECK(heard.held.empty());

    studio.taps({"record", "NoteD2"});
    CHECK(studio.notesOf(0).size() == 2);
}
