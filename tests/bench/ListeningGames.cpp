/*
 * Times how long the instrument quiz takes to sound its first note, then its frames, and last how
 * much the heap grows over many listening games. The two measurements share nothing: each makes
 * its own Listener, and the second plays all its forty games in the one it has. What they find
 * goes out through print.
 */
#include "tests/bench/ListeningGames.h"

#include <malloc.h>

#include "engine/core/Log.h"
#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"
#include "tests/listening/Listener.h"

namespace {

void measureInstrumentQuiz() {
    // Taken off the time below, so that only the waiting beyond these seconds counts.
    constexpr double ownWaits = 5;  // curtains open, closing and closed
    Listener child({.width = 1920, .height = 1080});
    child.choose("Listening/Instruments5", /*difficulty=*/5);
    const double seconds = secondsFrom(
        child, [] { Kelvaro::GameManagerScript::instance->goToSelectedLevel(); },
        [&] { return !child.heard->notes.empty(); });
    print("from choosing the instrument quiz to its first note", seconds - ownWaits, "s", 2.5);
    const FrameTimes times = measureFrames(child);
    print("instrument quiz with a trio, a frame without drawing", times.processor, "ms", 1.5);
    print("instrument quiz at 1920 x 1080, the whole frame", times.whole, "ms", 16);
}

void measureManyGames() {
    const std::string levels[]{"Instruments1", "Melodies1", "Rhythms3", "Instruments2", "Rhythms2"};
    Listener child;
    // The first five games go into the base, so that what is loaded once and kept doesn't count as
    // growth. The next 35 are seven rounds of the same five levels.
    const auto megabytesAfter = [&](int games) {
        for (int i = 0; i < games; ++i) {
            child.begin("Listening/" + levels[i % std::size(levels)]);
            child.awaitRound();
            child.answerRight();
            child.press("escape");
            child.wait(5);
        }
        engine::takeLogLines();
        return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
    };
    const double afterFive = megabytesAfter(5);
    print("memory after forty listening games, beyond that after five", megabytesAfter(35) - afterFive, "MB",
          2);
}

}  // namespace

void measureListeningGames() {
    measureInstrumentQuiz();
    measureManyGames();
}
