/*
 * Plays a course level by level in one running app, as a child would who taps from the start
 * screen to the diploma. Each level is handed to a Performance on the game that is already open,
 * so progress and stars gather in one player's data. Whatever doesn't appear in time, and a course
 * without full stars, ends the whole run with Play::Refused.
 */
#include "tests/perform/Course.h"

#include <fmt/format.h>

#include "courses/content/CourseProgress.h"
#include "tests/perform/Performance.h"

using namespace Kelvaro;

namespace {

// Looks every 0.2 seconds of the app's time and throws once more than `longest` has passed. The
// second at the end lets what has come settle before it is tapped.
void waitFor(Play& play, const std::string& name, double longest) {
    for (double waited = 0; !engine::world().findByName(name); waited += 0.2) {
        if (waited > longest) throw Play::Refused(fmt::format("no \"{}\" comes", name));
        const bool isAskedForReview = engine::world().findByName("closeReview");
        // A request for a review may come up at any time and would cover what is awaited. It is
        // left alone while a tapCatcher is there.
        if (isAskedForReview && !engine::world().findByName("tapCatcher")) play.tap("closeReview");
        play.wait(0.2);
    }
    play.wait(1);
}

void playNextLevel(Play& play, Room& room) {
    waitFor(play, "levelEntry", 40);  // a new instrument may be presented
    // Taken before the level is played, since its name is needed for the report afterwards.
    const KelvaroLevelSO& level = *GameManagerScript::instance->kelvaroLevel;
    play.tap("playButton");
    play.wait(2);
    const Performance how{.level = level.name(), .framesPerSecond = 30};
    const auto outcome = how.playOn(play, &room);
    fmt::print("       {}: {} right, {} wrong, {} missed, {:.0f} % sung\n", level.name(), outcome.right,
               outcome.wrong, outcome.missed, 100 * outcome.sung);
    // A song ends with a card and its own button to continue, the other levels with "done".
    waitFor(play, how.isSung() ? "card" : "done", 10);
    play.wait(2);
    play.tap(how.isSung() ? "card/continue" : "done");
    play.wait(2);
}

}  // namespace

void playCourse(const std::string& id) {
    Play play({.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = 30});
    Room room;
    const KelvaroCourseSO& course = *engine::assets().content<KelvaroCourseSO>("courses/" + id + ".json");
    play.open("LoadingScene");
    play.wait(4);
    play.tap("theoryButton");
    play.wait(1);
    play.tap(id);
    play.wait(4);
    play.tap("level1");
    const std::size_t played = course.levels.size() - 2;  // the last two are a gift and the diploma
    // Only the first level is tapped by its name; each one leads on to the entry of the next.
    for (std::size_t level = 0; level < played; ++level) playNextLevel(play, room);
    waitFor(play, "dressUp", 60);
    // The gift has to be closed before the diploma can come.
    play.tap("dressUp/card/close");
    waitFor(play, "diploma", 60);
    const std::string stars = CourseProgress(course, UserManagerScript::instance->pdata()).starsText();
    fmt::print("       {}: {} stars\n", id, stars);
    // Three stars for each level played: a course of 12 entries has 10 to play and must read
    // "30/30".
    if (stars != fmt::format("{0}/{0}", 3 * played))
        throw Play::Refused("not every level was won with three stars");
}
