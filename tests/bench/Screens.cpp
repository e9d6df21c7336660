/*
 * Goes through the app's screens in one Play, measures the frames of each, and times the waits
 * from a tap to what it brings. Other benchmarks use its two tools as well: measureFrames steps by
 * a fixed sixtieth of a second as fast as it can, while secondsFrom keeps to real time. The
 * screens follow on from each other, since a tap needs the screen that the step before it left
 * open.
 */
#include "tests/bench/Screens.h"

#include <GLES3/gl3.h>

#include <thread>

#include "courses/learningcards/LearningCard.h"
#include "skillgames/cards/Card.h"
#include "tests/bench/Measure.h"
#include "wordgames/spelling/SpellingGameManager.h"

using namespace engine;

namespace {

constexpr double frame = 1 / 60.;

void printFrames(const std::string& screen, Play& play, const std::function<void()>& eachFrame = {}) {
    const FrameTimes times = measureFrames(play, eachFrame);
    print(screen + ", a frame without drawing", times.processor, "ms", 1);
    print(screen + " at 1920 x 1080, the whole frame", times.whole, "ms", 16);
}

double secondsFromTap(Play& play, const std::string& button, const std::function<bool()>& isThere) {
    return secondsFrom(
        play, [&] { play.tap(button); }, isThere);
}

void measureMemoryGame(Play& play) {
    play.open("MusicMap_Listening");
    printFrames("menu of categories", play);
    play.tap("buttons/instruments");
    // A learning card may lie over the way to the levels, so each second it is closed if there is
    // one, until an entry shows up.
    for (play.wait(1); !world().findByName("levelEntry"); play.wait(1))
        if (auto* card = world().find<Kelvaro::LearningCard>()) card->CloseLearningCard();
    play.wait(1);
    const auto isDealt = [] { return world().find<Kelvaro::Card>() != nullptr; };
    // Taken off the measured time, so that only the waiting beyond it counts.
    constexpr double ownWait = 0.5;
    print("from the tap on the memory game to its cards and music",
          secondsFromTap(play, "playButton", isDealt) - ownWait, "s", 2.5);
    printFrames("memory game", play);
}

}  // namespace

double secondsFrom(Play& play, const std::function<void()>& act, const std::function<bool()>& isThere) {
    const double start = clockMilliseconds(CLOCK_MONOTONIC);
    act();
    const auto passed = [&] { return (clockMilliseconds(CLOCK_MONOTONIC) - start) / 1000; };
    for (double before = passed(); !isThere();) {
        // Without this limit a screen that fails to come would hold up the whole run.
        if (before > 30) throw std::runtime_error("what was waited for never came");
        // Sleeps for what is left of a sixtieth since the last step began. After a slow frame that
        // is negative, and the sleep ends at once.
        std::this_thread::sleep_for(std::chrono::duration<double>(before + frame - passed()));
        const double now = passed();
        // The engine gets the time that really passed: with steps at 0.100 and 0.150 s it moves on
        // by 0.05 s. The exchange also keeps now for the next round.
        play.engine().step(now - std::exchange(before, now));
        glFinish();
    }
    return passed();
}

FrameTimes measureFrames(Play& play, const std::function<void()>& eachFrame) {
    constexpr int frames = 120;
    Engine& engine = play.engine();
    play.wait(frames * frame);
    FrameTimes sum{};
    for (int i = 0; i < frames; ++i) {
        // Comes before both clocks start, so what the caller does here isn't counted.
        if (eachFrame) eachFrame();
        const double start = clockMilliseconds(CLOCK_MONOTONIC);
        // Counts only the time that this thread works, not what it waits or what other threads do.
        const double before = clockMilliseconds(CLOCK_THREAD_CPUTIME_ID);
        engine.update(frame);
        sum.processor += clockMilliseconds(CLOCK_THREAD_CPUTIME_ID) - before;
        engine.draw();
        // Drawing calls may return before the picture is done; this waits for it, so that the
        // whole frame is in the sum.
        glFinish();
        sum.whole += clockMilliseconds(CLOCK_MONOTONIC) - start;
    }
    return {sum.processor / frames, sum.whole / frames};
}

void measureScreens() {
    Play play({.width = 1920, .height = 1080});
    play.open("LoadingScene");
    play.wait(2);
    printFrames("start screen", play);
    for (const std::string course : {"Space", "Seaside", "OnTheRoad", "AtHome", "Food", "Animals"}) {
        play.open("Map_" + course);
        printFrames("map " + course, play);
    }
    // The loop ended on the map of the animals, so this is its first level, and the way home below
    // must lead back to Map_Animals.
    play.tap("level1");
    printFrames("map with a level's panel", play);
    const auto isRoundOpen = [] {
        // There is no game manager until the level's scene is there, so null means not yet.
        const auto* game = world().find<Kelvaro::SpellingGameManager>();
        return game && game->isRoundOpen();
    };
    print("from the tap on a level to its first round", secondsFromTap(play, "playButton", isRoundOpen), "s",
          2.5);
    printFrames("spelling", play);
    const auto isOnMap = [] { return scenes().activeName() == "Map_Animals"; };
    print("from the tap on home to the map", secondsFromTap(play, "home", isOnMap), "s", 2.5);
    play.open("WordSoup_Space");
    printFrames("word soup", play);
    play.open("Painting");
    play.hold(1, "sheet");
    float angle = 0;
    printFrames("painting, with a finger that circles", play, [&angle] {
        // The angle is kept outside the function and grows from frame to frame. Over the 120
        // measured frames that makes 12 radians, nearly two rounds of the circle.
        angle += 0.1f;
        input().feed(PointerMoved{0, Vec2(960, 560) + 350.f * Vec2(std::cos(angle), std::sin(angle))});
    });
    play.release(1);
    play.open("Picture_Farm");
    play.wait(2);
    printFrames("picture challenge", play);
    measureMemoryGame(play);
}
