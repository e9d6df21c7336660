/*
 * Opens the explanation of listening games through its question mark and checks that the game's
 * time and songs stop for it and go on afterwards. A Learner switches the option on, begins a
 * game, taps and waits; the waits go on while the game's own time stands still.
 */
#include <doctest/doctest.h>

#include "engine/core/Time.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "skillgames/tutorial/tutorialButton.h"
#include "tests/listening/Listener.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// The option is static and outlives a test, so the destructor switches it off, also when a REQUIRE
// ends the test early.
struct Learner : Listener {
    Learner() { tutorialButton::enableTutorial = true; }
    ~Learner() { tutorialButton::enableTutorial = false; }
};

}  // namespace

// One condition is missing at a time: first the explanation, then the option.
TEST_CASE("the question mark needs the option, and a game that has an explanation") {
    Learner child;
    child.begin("Listening/Rhythms2");
    child.missing("explain");
    tutorialButton::enableTutorial = false;
    child.begin("Listening/Rhythms1");
    child.missing("explain");
}

TEST_CASE("time and songs stand still through both overlays, and then the game goes on to its end") {
    Learner child;
    for (const std::string kind : {"Instrument", "Rhythm", "Melody"}) {
        CAPTURE(kind);
        child.begin(kind == "Melody" ? "Listening/Melodies1" : "Listening/" + kind + "s1");
        // The first overlay is seen after three seconds, the second after six, and by 8.5 both are
        // gone. The second showing proves that the explanation can be opened again.
        for (int showing = 0; showing < 2; ++showing) {
            child.wait(2);
            child.tap("explain");
            const double stoppedAt = Time::now;
            child.wait(3);
            child.see("flyingNotes");
            child.wait(3);
            child.see("finger");
            CHECK(Time::now == stoppedAt);
            const auto players = world().findAll<MidiSeqKaraokeScript>();
            REQUIRE(!players.empty());
            for (auto* player : players) CHECK(player->state() == MidiSeqStates::Pausing);
            child.wait(2.5);
            child.missing("tutorialBackdrop");
            CHECK(Time::scale == 1);
        }
        // A tune with a gap in it is hard to know: the first answer is a guess.
        REQUIRE(child.awaitRound());
        child.wait(2);
        child.tapAnswer(0);
        CHECK(child.playToTheEnd(/*isRight=*/true) > 0);
    }
}

TEST_CASE("Escape skips an overlay, and the third step leaves with time running again") {
    Learner child;
    child.begin("Listening/Rhythms1");
    child.tap("explain");
    child.press("escape");
    child.wait(1);
    child.see("finger");
    // Called directly instead of tapped: the third call leaves the game, and the time scale must
    // be back at 1.
    for (int step = 0; step < 3; ++step) world().find<tutorialButton>()->nextTutorial();
    child.wait(2);
    CHECK(scenes().activeName() == "StartMenuV2");
    CHECK(Time::scale == 1);
}
