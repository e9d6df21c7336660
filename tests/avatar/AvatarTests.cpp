/*
 * Taps through the avatar builder and checks by name which parts are on show and which category is
 * named, from the first head round to the eyebrows and on through the rest.
 */
#include <doctest/doctest.h>

#include "creation/avatar/AvatarCreator.h"
#include "engine/scene/World.h"
#include "tests/play.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("the arrows go round the categories and their variants, and each category keeps its choice") {
    Play play({.width = 320, .height = 180, .drawsEveryFrame = false, .framesPerSecond = 10});
    play.open("AvatarBuilder");
    play.wait(0.5);
    // There are six heads, 0 to 5, so a step back from the first lands on the last.
    play.tap("previousItem");
    play.see("heads5");
    play.missing("heads0");
    play.tap("nextItem");
    play.see("heads0");
    play.tap("nextItem");

    play.tap("previousCategory");
    play.see("Eyebrows");
    play.tap("nextItem");
    for (const char* part : {"eyebrowsL1", "eyebrowsR1", "heads1", "mouths0"}) play.see(part);

    auto& face = *world().find<AvatarCreator>();
    // With only two right eyebrows left, variant 2 exists on the left side alone, and the right
    // one must vanish.
    face.eyebrowsR.resize(2);
    play.tap("nextItem");
    play.see("eyebrowsL2");
    play.missing("eyebrowsR1");

    for (const char* name : {"Head", "Mouth", "Nose", "Eye", "Eyeball", "Cheek", "Hair"}) {
        play.tap("nextCategory");
        CHECK(face.categoryIndicator->text == name);
    }
}
