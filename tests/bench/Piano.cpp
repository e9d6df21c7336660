/*
 * Plays a song in the piano game while its frames are timed, and notes where the music stands in
 * each of them. From these places it works out how evenly the music scrolls.
 */
#include "tests/bench/Piano.h"

#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"
#include "tests/piano/PianoChild.h"

float jerkOf(std::span<const float> places) {
    float jerk = 0;
    // From 0, 2, 4, 7 the steps are 2, 2, 3, which gives 1. Fewer than three places give 0.
    for (std::size_t i = 2; i < places.size(); ++i)
        jerk = std::max(jerk, std::abs(places[i] - 2 * places[i - 1] + places[i - 2]));
    return jerk;
}

void measurePiano() {
    constexpr int framesPerSecond = 60;
    Play play({.width = 1920, .height = 1080});
    play.wait(0.5);
    PianoChild child(play);
    child.tempo = 96;
    openPianoLevel(play, "Piano/Piano9", /*difficulty=*/1);
    child.play(3, framesPerSecond);  // the band's two bars end as the measuring begins

    std::vector<float> places;  // of the music, in pixels
    // measureFrames calls this before it starts its clocks, so the child's playing isn't in the
    // times.
    const FrameTimes playing = measureFrames(play, [&] {
        child.look(1. / framesPerSecond);
        places.push_back(100 * PianoChild::page().scrollPanel->scrollerContent->transform.position().x);
    });
    print("the piano game, a frame without drawing", playing.processor, "ms", 2);
    print("the piano game at 1920 x 1080, the whole frame", playing.whole, "ms", 16);
    print("the piano game, most that a scroll step differs from the last", jerkOf(places), "px", 2);
}
