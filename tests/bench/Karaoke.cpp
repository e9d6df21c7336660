#include "tests/bench/Karaoke.h"

#include "tests/bench/Measure.h"
#include "tests/bench/Piano.h"
#include "tests/bench/Screens.h"
#include "tests/piano/PianoChild.h"
#include "tests/singing/Singer.h"

/// Out of sight the listening, the mixing and the made room are all in the frame.
void measureKaraoke() {
    constexpr double frameTime = 1 / 60.;
    Play play({.width = 1920, .height = 1080});
    Room room({.delay = 0.08, .gain = 0.5f});
    Singer singer(room);
    play.wait(0.5);
    openPianoLevel(play, "Singing/Karaoke2", /*difficulty=*/1);
    for (double waited = 0; waited < 8; waited += frameTime) {
        play.wait(0);
        singer.look(frameTime);
    }

    std::vector<float> places;  // of the music, in pixels
    const FrameTimes singing = measureFrames(play, [&] {
        places.push_back(100 * PianoChild::page().scrollPanel->scrollerContent->transform.position().x);
    });
    print("karaoke, a frame without drawing", singing.processor, "ms", 2);
    print("karaoke at 1920 x 1080, the whole frame", singing.whole, "ms", 16);
    print("karaoke, most that a scroll step differs from the last", jerkOf(places), "px", 2);
}
