// Children who aren't perfect: who know and are slow, who guess, who ask for each hint, and who lose the
// thread. A short form of `./test children`, which lets several of each kind play each level.

#include <cstdlib>

#include "creation/machine/MusicMachine.h"
#include "tests/cards/CardChild.h"
#include "tests/challenges/PictureVisit.h"
#include "tests/courses/MapVisit.h"
#include "tests/stars/WordChild.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Without the variable there is one draw. atoi turns text that is no number into 0, and then
// playWords plays nothing.
unsigned drawCount() {
    const char* wished = std::getenv("KELVARO_DRAWS");
    return wished ? unsigned(std::atoi(wished)) : 1;
}

// Levels of other types are skipped but still counted, so nr remains the place in the course's own
// list.
void forEachLevel(const std::string& course, const std::function<void(KelvaroReadingLevel&, int nr)>& play) {
    const auto& levels = WordChild::course(course).levels;
    for (int nr = 0; nr < std::ssize(levels); ++nr)
        if (auto* level = dynamic_cast<KelvaroReadingLevel*>(levels[std::size_t(nr)].get())) play(*level, nr);
}

// One child plays the course's reading levels in turn, and their stars are added up. The slow kind
// has to win three in each; for the others just the sum matters.
int starsOf(const std::string& course, WordChild::Kind kind, unsigned draw) {
    WordChild child(kind, draw);
    int all = 0;
    forEachLevel(course, [&](KelvaroReadingLevel& level, int nr) {
        CAPTURE(level.name());
        child.open(level, nr, child.course(course));
        const int stars = child.playLevelAsOneDoes();
        const GameStatusUI& status = child.status();
        // The table is printed if the variable is set, whatever its value. The names are looked up
        // by kind, so their order has to follow that of WordChild::Kind.
        if (std::getenv("KELVARO_DRAWS"))
            fmt::print("{:<13}{:<10}{} stars, {:.0f} s of {}\n", level.name(),
                       std::array{"slow", "guessing", "asking"}[kind], stars, status.totalTime,
                       status.maxTime * status.totalChallenges);
        if (kind == WordChild::Slow) CHECK(stars == 3);
        all += stars;
    });
    return all;
}

void playWords(const std::string& course) {
    for (unsigned draw = 0; draw < drawCount(); ++draw) {
        CAPTURE(draw);
        const int known = starsOf(course, WordChild::Slow, draw);
        // Compares sums over the course, so a guessing child may equal the slow one in single
        // levels. With two levels the slow child has 6 stars, and the others may have 5 at most.
        CHECK(starsOf(course, WordChild::Guessing, draw) < known);
        CHECK(starsOf(course, WordChild::Asking, draw) < known);
        // A new child of the slow kind, with the same draw, goes through the levels once more and
        // stops in the middle of each.
        WordChild dreamer(WordChild::Slow, draw);
        forEachLevel(course, [&](KelvaroReadingLevel& level, int nr) {
            CAPTURE(level.name());
            dreamer.open(level, nr, dreamer.course(course));
            CHECK(dreamer.isHelpedInTheMiddle());
        });
    }
}

}  // namespace

TEST_CASE("Animals") { playWords("Animals"); }
TEST_CASE("Food") { playWords("Food"); }
TEST_CASE("AtHome") { playWords("AtHome"); }
TEST_CASE("OnTheRoad") { playWords("OnTheRoad"); }
TEST_CASE("Seaside") { playWords("Seaside"); }
TEST_CASE("Space") { playWords("Space"); }

TEST_CASE("pictures") {
    for (const char* picture : {"Farm", "Kitchen", "Beach"})
        for (int kind = 0; kind < LevelKind::count; ++kind) {
            CAPTURE(picture);
            CAPTURE(kind);
            PictureVisit child;
            child.enter(picture, kind, /*instructions=*/kind);
            // Help has to come before anything is solved, and again on the finished picture below.
            CHECK(Dreamer::isHelped(child));
            // Twelve seconds before each step must not cost a star.
            const auto think = [&] { child.wait(12); };
            while (!child.scorer().result()) {
                think();
                // Instructions have steps instead of rounds, so the child goes on by jumping to
                // the next one.
                if (kind == LevelKind::instructions)
                    child.skipToChallenge(child.scene().steps->activeChallenge + 1);
                else
                    kind == LevelKind::questions ? child.solveQuestion() : child.solveWordRound();
            }
            CHECK(child.scorer().result()->GetStarCount() == 3);
            CHECK(Dreamer::isHelped(child));
        }
}

TEST_CASE("music") {
    for (const std::string level :
         {"Instruments5", "Instruments3", "Instruments2", "Melodies3", "Rhythms3", "Rhythms2"}) {
        CAPTURE(level);
        Listener child;
        child.begin("Listening/" + level);
        CHECK(Dreamer::isHelped(child));
        // Waiting for help used up time in the level, so it begins anew before the stars are
        // counted.
        child.begin("Listening/" + level);
        while (child.awaitRound()) {
            // The answers are taken down before the pause, and each of them is tapped, since a
            // round can have several.
            const Listener::Answers right = child.rightAnswers();
            child.wait(5);
            for (const int nr : right) child.tapAnswer(nr);
        }
        CHECK(child.board().starCount == 3);
    }
    for (const std::string level : {"InstrumentPairs", "SoundPairs", "FastFind", "Keys1"}) {
        CAPTURE(level);
        CardChild child;
        child.sitDown("Listening/" + level);
        CHECK(Dreamer::isHelped(child));
        child.sitDown("Listening/" + level);
        while (child.awaitTurn()) {
            child.wait(5);
            // Asked again because the turn may have ended during the five seconds; otherwise a
            // card would be played out of turn.
            if (child.awaitTurn()) child.playTurn(/*isRight=*/true);
        }
        CHECK(child.savedStars() == 3);
    }
}

TEST_CASE("maps") {
    const std::string maps[]{"Map_Animals",    "Map_Food",         "Map_AtHome",         "Map_OnTheRoad",
                             "Map_Seaside",    "Map_Space",        "Map_Pictures",       "MusicMap_Piano",
                             "MusicMap_Notes", "MusicMap_Singing", "MusicMap_Listening", "Intro",
                             "PianoMap",       "JamMap",           "Calendar_Fablink"};
    for (const std::string& map : maps) {
        CAPTURE(map);
        MapVisit child;
        child.open(map);
        CHECK_MESSAGE(Dreamer::isHelped(child), "at first");
        child.avatar().mapManagerScript->nodes().front()->tap();
        child.wait(map == "JamMap" ? 9 : 3);  // there the level opens by itself
        CHECK_MESSAGE(Dreamer::isHelped(child), "at the first level");
        // Maps whose visit keeps no progress have no result to store; for them the next look at
        // the map is just another visit.
        if (child.game().currentVisit().keepsProgress()) SelectedLevel::find()->finish(child.result(0), 0);
        child.open(map);
        child.wait(8);
        CHECK_MESSAGE(Dreamer::isHelped(child), "after a level");
        // The last state is a map on which nothing is left to win, where a child still needs to be
        // told what to do.
        child.earnAll();
        child.open(map);
        child.wait(10);
        CHECK_MESSAGE(Dreamer::isHelped(child), "when all is done");
    }
}

TEST_CASE("screens beside the courses") {
    for (const std::string screen : {"StartSelectionScreen_v2", "WordBooks", "Dictionary", "Library",
                                     "CharacterStory", "Songs", "PerformScenes", "AvatarBuilder"}) {
        CAPTURE(screen);
        MapVisit child;
        child.open(screen);
        child.wait(2);
        // After two seconds on the screen, help has to come within the next half minute of
        // silence.
        CHECK(Dreamer::isHelped(child));
    }
}

TEST_CASE("making music") {
    MapVisit child;
    child.open("KelvaroPerform");
    child.wait(8);
    CHECK_FALSE(Dreamer::isHelped(child));  // its tune goes on and on
    child.tap("record");                    // which stops it
    // Once the tune has stopped, the same screen has to offer help.
    CHECK(Dreamer::isHelped(child));
    child.open("KelvaroMusicMachine");
    child.wait(2);
    child.tap("play");  // stops what the machine plays to show how it goes
    CHECK(Dreamer::isHelped(child));
    child.wait(6);  // until all is said
    child.tap("play");
    // As long as the child's own music plays, nobody may talk over it. This is looked at twice a
    // second until the machine stops by itself.
    while (world().find<MusicMachine>()->isPlaying()) {
        child.wait(0.5);
        CHECK_FALSE(Dreamer::isSpokenTo());
    }
}

TEST_CASE("start screen") {
    MapVisit child;
    child.open("StartSelectionScreen_Current");
    child.wait(8);  // greeted by then
    for (const char* section : {"coursesButton", "theoryButton", "practiceButton", "gamesButton"}) {
        CAPTURE(section);
        child.tap(section);
        child.wait(3);
        // The sections are opened one after another in the same visit, so each must help even
        // after another has done so.
        CHECK(Dreamer::isHelped(child));
    }
    child.tap("profileButton");  // which is for adults
    child.wait(4);
    // Half a minute of silence passes here without a word or a helping hand.
    CHECK_FALSE(Dreamer::isHelped(child));
}

TEST_CASE("a thumb that rests on the screen") {
    MapVisit child;
    child.open("Map_Animals");
    child.use(Play::Hand::Touch);
    child.wait(4);
    child.hold(1, "@1270,400");
    child.wait(10);
    // A shift of one pixel each way must not count as activity, or a resting thumb would keep help
    // away for good.
    child.move(1, "@1271,401");  // it trembles
    CHECK(Dreamer::isHelped(child));
    for (int x = 1250; x > 250; x -= 25) {  // a slow child, but a busy one
        child.move(1, fmt::format("@{},400", x));
        child.wait(1);
        // The thumb moves 25 pixels a second. The first check comes at 1125, the sixth step, which
        // leaves time for the help called forth above to finish; from there on a moving child
        // isn't spoken to.
        if (x < 1150) CHECK_FALSE(Dreamer::isSpokenTo());
    }
}
