#include <doctest/doctest.h>

#include <cmath>
#include <cstdlib>

#include "tests/Sound.h"
#include "tests/band/Heard.h"
#include "tests/composer/Studio.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE(
    "after ten minutes of uneven frames drums, clips and clicks are still together, and none is missing") {
    Studio studio;
    studio.clearStage();
    studio.taps({"record", "metronome", "choose0/add-wobbin", "takeMarimba"});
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

TEST_CASE("drums, clips and clicks come out of the speakers on their beats, at any frame rate") {
    // LOOP_SECONDS=600 is the whole measurement.
    const char* wanted = std::getenv("LOOP_SECONDS");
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
            if (audio().now() < heardUntil + 8) continue;
            const auto onsets = Sound(audio().now() - heardUntil).onsets(0.1f);
            const double edge = 0.1, quarter = 0.25 / tempo;
            for (int beat = int(std::ceil(std::max(heardUntil + edge - start, 0.) / quarter));
                 start + beat * quarter < audio().now() - edge; ++beat) {
                if (beat % 4 == 3) continue;
                const double due = start + beat * quarter - heardUntil;
                const auto onset = std::ranges::lower_bound(onsets, due - edge / 2);
                REQUIRE(onset != onsets.end());
                late.push_back(*onset - due);
            }
            heardUntil = audio().now();
        }
        player.hardStop();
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
    studio.player().ResetAllCharacterRecordings();
    CHECK(studio.notesOf(0).empty());

    studio.taps({"record"});
    studio.hold(1, "NoteD2");
    studio.wait(0.3);
    studio.taps({"record"});  // while it is held
    REQUIRE(studio.notesOf(0).size() == 2);
    CHECK(studio.notesOf(0).back().on == 0);
    studio.release(1);

    for (int t = 0; t < 400; ++t) studio.stage().addCharacterNote(0, {60, 80, 1, float(t) / 100});
    const std::size_t full = studio.notesOf(0).size();
    studio.taps({"record", "NoteD2"});
    CHECK(studio.notesOf(0).size() == full);
    studio.see("No more notes fit in here. Take some away with the sponge.");
}
