#include "tests/bench/Band.h"

#include <algorithm>
#include <cmath>

#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"

using namespace engine;

namespace {

void formBand(Play& play) {
    play.use(Play::Hand::Touch);
    play.open("JamScene1");
    play.wait(1);
    play.drag("plate/Standard", "wobbin");
    play.drag("plate/Marimba", "zorbek");
    play.drag("plate/ElectricBassPick", "pirla");
    play.drag("plate/AcousticGuitarNylon", "gondu");
}

/// What is heard from the end of the frame that takes a finger in, which comes down on a key or beside them.
std::vector<float> soundAfterTouch(bool hitsKey) {
    Play play({.drawsEveryFrame = false});
    formBand(play);
    play.wait(1);
    const Rect key = play.placeOf("NoteC2");
    play.engine().input.feed(
        PointerPressed{0, key.min + key.size * Vec2(0.5f, hitsKey ? 0.1f : 1.2f), /*isFinger=*/true});
    play.engine().update(1 / 60.);
    play.engine().update(0.1);
    return audio().heard(0.1).samples();
}

/// The band plays the same samples each time, so the key's sound begins where two runs part.
double millisecondsToSound() {
    const auto with = soundAfterTouch(true), without = soundAfterTouch(false);
    const auto isAlike = [](float a, float b) { return std::abs(a - b) < 0.002f; };
    return 1000. * double((std::ranges::mismatch(with, without, isAlike).in1 - with.begin()) / 2) /
           Mixer::rate;
}

}  // namespace

void measureBand() {
    print("from a finger's frame to its sound, while four play", millisecondsToSound(), "ms", 15);
    Play play({.width = 1920, .height = 1080});
    formBand(play);
    const FrameTimes times = measureFrames(play);
    print("jam with four musicians, a frame without drawing", times.processor, "ms", 1.5);
    print("jam with four musicians at 1920 x 1080, the whole frame", times.whole, "ms", 16);
}
