// Whatever a child has been shown as earned is there the next day, however and whenever they leave. A short
// form of `./test leave`, which takes a hundred moments of each.

#include <cstdlib>
#include <random>

#include "skillgames/piano/UserTempo.h"
#include "tests/cards/CardChild.h"
#include "tests/challenges/PictureVisit.h"
#include "tests/courses/MapVisit.h"
#include "tests/perform/Performance.h"
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

namespace {

using Word = KelvaroReadingLevelType;

// The random choice below casts 0 to 3 to this, so a new way needs a wider range there. PowerCut
// does nothing before the disk is copied, and Closing only tells the components that the app
// quits.
enum class Way { Home, Escape, Closing, PowerCut };

int momentCount() {
    const char* wished = std::getenv("KELVARO_MOMENTS");
    return wished ? std::atoi(wished) : 1;
}

/// That are lit on the screen of a game, stand on its board, or lie on a map.
int shownStars() {
    // Stars on a map go before those on a board, and a map without any falls through to what a
    // game shows. The result of a GameStatusUI counts only while its score board is active, since
    // the child hasn't seen it before that.
    int onMap = 0;
    for (const auto* node : world().findAll<LevelLocationScript>()) onMap += node->levelStarCount;
    if (onMap > 0) return onMap;
    if (const auto* board = world().find<scoreScript>(/*inactiveToo=*/true)) return board->starCount;
    const auto* status = world().find<GameStatusUI>();
    return status && status->jScoreBoard->object().isActive() ? status->result()->GetStarCount() : 0;
}

// At a random moment the button may not be there to tap, and leaving then has to go on without it.
void tapIfSeen(Play& play, const std::string& what) {
    try {
        play.tap(what);
    } catch (const Play::Refused&) {
    }
}

/// What the device will hold, and what it should.
struct Evening {
    TemporaryFolder device;
    LevelVisit visit;
    int stars = 0;

    /// Leaves the game, and copies what is on the disk then.
    void leave(Play& play, Way way) {
        play.wait(0.2);  // to write takes a few frames
        // Stars and visit are noted before the way out is taken, as that can change the scene they
        // are read from.
        stars = shownStars();
        visit = GameManagerScript::instance->currentVisit();
        if (way == Way::Closing)
            play.engine().world.tell([](Component& component) { component.onAppQuit(); });
        if (way == Way::Home) tapIfSeen(play, "home");
        if (way == Way::Home || way == Way::Escape) {
            // Home is followed by Escape as well, so a moment without a home button still leads
            // out.
            play.press("escape");
            play.wait(4);
        }
        // Writes under way are finished for all four ways, so a power cut here tests what was
        // handed over for saving by then, not a torn file. The copy is made while the first app
        // still runs, and whatever that saves at its very end doesn't count. It takes the parent
        // folder so that a new Play can use the copy as its data.
        files().finishWrites();
        std::filesystem::copy(files().folder().parent_path(), device.path,
                              std::filesystem::copy_options::recursive);
    }

    void lookAgain() {
        Play day({.data = device.path,
                  .width = 320,
                  .height = 180,
                  .drawsEveryFrame = false,
                  .framesPerSecond = 10});
        PData& player = userManager().pdata();
        for (int visitNr = 0; visitNr < 2; ++visitNr) {
            day.wait(0.5);
            day.open(visit.mapScene);
            day.wait(3);
            const auto* results = player.TryGetJLevelProgresses(visit.selectedMapName);
            int kept = 0;  // nothing else was ever played there
            for (int nr = 0; nr < 50; ++nr)
                kept += int(player.GetLevelStars(visit.selectedMapName, nr).count());
            // More stars than were shown are fine, as the game may have been left just before they
            // lit up.
            CHECK(kept >= stars);
            // Ten tokens for having a result and ten for each star: three stars give 10 * (1 + 3)
            // = 40. The sum must be the same on both visits, so seeing the map again pays nothing
            // twice.
            CHECK(player.kelvaroTokens == (kept > 0 || results ? 10 * (1 + kept) : 0));
        }
    }
};

/// `open` brings the child, with the Play it lives in, to the beginning, and `play` as far as it gets.
template <class Child>
void leaveAtAnyMoment(double longest, const std::function<void(Child&)>& open,
                      const std::function<void(Child&)>& play) {
    for (int nr = 0; nr < momentCount(); ++nr) {
        // The seed is made of the test's name and the round, so a failure comes back at the same
        // moment and in the same way. A renamed test gets other moments.
        std::minstd_rand chance(std::hash<std::string>()(doctest::getContextOptions()->currentTest->m_name) +
                                std::size_t(nr));
        // A single moment is one at which there is something to lose.
        const double earliest = momentCount() > 1 ? 0 : longest / 2;
        const double moment = std::uniform_real_distribution(earliest, longest)(chance);
        const auto way = Way(std::uniform_int_distribution(0, 3)(chance));
        CAPTURE(moment);
        CAPTURE(int(way));
        Evening evening;
        {
            // The inner block ends the first app before the second one starts, and the Evening
            // outside it carries the copied disk across.
            Child child;
            // A Child either has its Play as a member or is one itself.
            Play& room = [&]() -> Play& {
                if constexpr (requires { child.play; })
                    return child.play;
                else
                    return child;
            }();
            open(child);
            // Set only after the opening, which therefore can't be cut off.
            room.interruptAfter(moment);
            try {
                play(child);
                // A child that is done early stays on the last screen. The moment is less than
                // longest, so this wait is sure to reach it.
                room.wait(longest);
            } catch (const Play::TimeIsUp&) {
            }
            evening.leave(room, way);
        }
        const bool showsStars = evening.visit.mapScene != "Calendar_Fablink";
        // Without this check a single moment before the first star would pass with nothing to
        // lose. Among many moments some do come that early, and the calendar shows no stars.
        if (momentCount() == 1 && showsStars) CHECK(evening.stars > 0);
        evening.lookAgain();
    }
}

void leaveWords(Word type) {
    leaveAtAnyMoment<GameTable>(
        90, [=](GameTable& table) { table.sitAt(type); }, [](GameTable& table) { table.playLevel(); });
}
void leavePicture(int kind) {
    leaveAtAnyMoment<PictureVisit>(
        120, [=](PictureVisit& visit) { visit.enter("Beach", kind); },
        [](PictureVisit& visit) { visit.solveLevel(); });
}
void leaveListening(const std::string& level) {
    leaveAtAnyMoment<Listener>(
        120, [=](Listener& child) { child.begin(level); },
        [](Listener& child) { child.playToTheEnd(/*isRight=*/true); });
}
void leaveCards(const std::string& level) {
    leaveAtAnyMoment<CardChild>(
        80, [=](CardChild& child) { child.sitDown(level); },
        [](CardChild& child) { child.playCards(/*isRight=*/true); });
}

struct Musician {
    // Built before the Room and destroyed after it, so the app is there for the Room's whole life.
    Play play{{.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = 30}};
    Room room;
};
void leaveMusic(const std::string& level) {
    leaveAtAnyMoment<Musician>(
        90,
        [=](Musician& child) {
            child.play.wait(0.5);
            openPianoLevel(child.play, level, SkillGame::mediumPlayer);
        },
        [=](Musician& child) { Performance{.level = level}.playOn(child.play, &child.room); });
}

/// A song that was chosen in no course.
void leaveShelf() {
    leaveAtAnyMoment<Musician>(
        36,  // then the shelf is back
        [](Musician& child) {
            child.play.open("LoadingScene");  // the first one starts the app
            child.play.wait(3);
            child.play.open("Songs");
            child.play.wait(1);
            child.play.tap("playMary");
            child.play.wait(4);
        },
        [](Musician& child) { Performance{.level = "Piano/Piano6"}.playOn(child.play, nullptr); });
}

/// Back from the first level, with three stars; each moment on the next of these maps.
void leaveMap(const std::vector<std::string>& scenes) {
    leaveAtAnyMoment<MapVisit>(
        8,
        [=, nr = std::size_t(0)](MapVisit& child) mutable {
            // The lambda lives in one std::function for all rounds, so nr goes on counting: with
            // six maps the seventh round is back at the first. A single moment sees just the first
            // map of its list.
            const std::string& scene = scenes[nr++ % scenes.size()];
            child.open(scene);
            child.wait(1);
            // The node hands over its level first, so that there is a selected one to finish. The
            // map opened afterwards then has new stars to show, and the random moment falls into
            // that.
            MapVisit::node(0).handOver();
            SelectedLevel::find()->finish(MapVisit::result(3), 3);
            child.open(scene);
        },
        [](MapVisit& child) { child.wait(8); });
}

}  // namespace

TEST_CASE("spelling") { leaveWords(Word::SpellingGame); }
TEST_CASE("sorting") { leaveWords(Word::CatagoryGame); }
TEST_CASE("connecting") { leaveWords(Word::Connect); }
TEST_CASE("the listening words") { leaveWords(Word::WordListen); }
TEST_CASE("the word puzzle") { leaveWords(Word::Wordl); }
TEST_CASE("the word soup") { leaveWords(Word::WordSoup); }
TEST_CASE("sentences") { leaveWords(Word::Fablink); }
TEST_CASE("a quiz") { leaveWords(Word::Quiz); }

TEST_CASE("a picture's instructions") { leavePicture(LevelKind::instructions); }
TEST_CASE("a picture's questions") { leavePicture(LevelKind::questions); }
TEST_CASE("a picture's words") { leavePicture(LevelKind::wordBook); }

TEST_CASE("the instrument quiz") { leaveListening("Listening/Instruments5"); }
TEST_CASE("the quick instrument game") { leaveListening("Listening/Instruments3"); }
TEST_CASE("the instrument find game") { leaveListening("Listening/Instruments2"); }
TEST_CASE("the melody quiz") { leaveListening("Listening/Melodies3"); }
TEST_CASE("the rhythm find game") { leaveListening("Listening/Rhythms3"); }
TEST_CASE("the rhythm tap game") { leaveListening("Listening/Rhythms2"); }

TEST_CASE("pairs of pictures") { leaveCards("Listening/InstrumentPairs"); }
TEST_CASE("pairs of sounds") { leaveCards("Listening/SoundPairs"); }
TEST_CASE("the fast find game") { leaveCards("Listening/FastFind"); }
TEST_CASE("the guessing game") { leaveCards("Listening/Keys1"); }

TEST_CASE("a song played in turns") { leaveMusic("Piano/Piano1"); }
TEST_CASE("a song played along") { leaveMusic("Piano/Piano6"); }
TEST_CASE("a clapped song") { leaveMusic("Singing/Clap1"); }
TEST_CASE("a sung song") { leaveMusic("Singing/Karaoke1"); }
TEST_CASE("a song from the shelf") { leaveShelf(); }

TEST_CASE("a reading map") {
    leaveMap({"Map_Animals", "Map_Food", "Map_AtHome", "Map_OnTheRoad", "Map_Seaside", "Map_Space"});
}
TEST_CASE("the map of pictures") { leaveMap({"Map_Pictures"}); }
TEST_CASE("a music map") { leaveMap({"MusicMap_Piano", "MusicMap_Notes", "MusicMap_Singing"}); }
TEST_CASE("a map in categories") { leaveMap({"MusicMap_Listening"}); }
TEST_CASE("a map of the hub") { leaveMap({"Intro", "PianoMap"}); }
TEST_CASE("the overview map") { leaveMap({"JamMap"}); }
TEST_CASE("the calendar") { leaveMap({"Calendar_Fablink"}); }
