#include <doctest/doctest.h>

#include "tests/playerdata/Tablet.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("the start screen's music is heard unless the player in use has muted it") {
    Tablet tablet;
    auto isHeard = [&] {
        tablet.play.wait(3);
        const auto samples = audio().heard(0.5).samples();
        return std::any_of(samples.begin(), samples.end(),
                           [](float sample) { return std::abs(sample) > 0.01f; });
    };
    tablet.enterFamily();
    tablet.user().SetCurrentPlayerId("ida");
    tablet.user().goToMainMenu();
    CHECK(isHeard());
    CHECK(tablet.user().InMainScreenOrMap());
    tablet.play.tap("music");
    CHECK_FALSE(isHeard());

    tablet.restart();
    CHECK_FALSE(tablet.user().InMainScreenOrMap());
    tablet.user().goToMainMenu();
    CHECK_FALSE(isHeard());
    tablet.user().SetCurrentPlayerId("bo");
    CHECK(isHeard());
}
