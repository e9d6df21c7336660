/*
 * Times the composer's frames with the stage full, then with the drum board and the note board
 * open in turn.
 */
#include "tests/bench/Composer.h"

#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"

void measureComposer() {
    Play play({.width = 1920, .height = 1080});
    const auto measure = [&](const std::string& what) {
        play.wait(1);
        const FrameTimes times = measureFrames(play);
        print("composer, " + what + ", a frame without drawing", times.processor, "ms", 2);
        print("composer, " + what + " at 1920 x 1080, the whole frame", times.whole, "ms", 16);
    };
    play.open("KelvaroPerform");
    play.wait(1);
    play.tap("choose2/add-pirla");
    play.wait(1);
    play.tap("takeDrums");
    measure("full stage");
    play.tap("beats");
    measure("drum board open");
    // The drum board is closed first, so the last figures contain the note board alone.
    play.tap("panel/done");
    play.tap("notes");
    measure("note board open");
}
