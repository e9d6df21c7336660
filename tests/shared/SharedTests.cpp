#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "shared/ListPool.h"
#include "shared/PianoScriptBase.h"
#include "shared/Range.h"
#include "spare/InterpolationFactorController.h"
#include "spare/InterpolationObjectController.h"
#include "tests/Stage.h"

using namespace Kelvaro::SharedUtil;

TEST_CASE("a range widens by what is added, and forgets it only when something new comes") {
    RangeInt range;
    CHECK(range.IsEmpty());
    CHECK(range.AddValue(5));
    CHECK(range.AddValue(3));
    CHECK_FALSE(range.AddValue(4));
    CHECK(range.ToString() == "[3 - 5]");
    CHECK(range.ContainsRange({false, 4, 5}));
    CHECK(RangeInt{false, 4, 5}.IsInsideRange(range));
    CHECK_FALSE(range.ContainsRange({false, 4, 6}));

    range.Reset();
    CHECK(range.IsEmpty());
    CHECK(range.ContainsValue(4));
    CHECK(range.AddValue(9));
    CHECK(range.ToString() == "[9 - 9]");

    const RangeInt reversed{false, 5, 3};
    CHECK(reversed.IsEmpty());
    CHECK_FALSE(reversed.IsInsideRange({false, 0, 9}));
    CHECK_FALSE(reversed.ContainsRange({false, 4, 4}));
}

TEST_CASE("a pool gives back what was released, cleared, and takes nothing twice") {
    auto& first = ListPool<int>::Get();
    first = {1, 2, 3};
    ListPool<int>::Release(first);
    engine::takeLogLines();
    ListPool<int>::Release(first);
    CHECK(engine::takeLogLines().size() == 1);
    auto& again = ListPool<int>::Get();
    CHECK(&again == &first);
    CHECK(again.empty());
    CHECK(&ListPool<int>::Get() != &first);
}

TEST_CASE("a piano without operations of its own says so") {
    Kelvaro::SharedInterfaces::PianoScriptBase piano;
    CHECK_THROWS(piano.GetIPianoKeyScriptByPitch(60));
    CHECK_THROWS(piano.IsClapGame());
    CHECK_THROWS(piano.IsKaraokeGame());
}

TEST_CASE("what moves in fixed steps is seen between its last two places") {
    Stage stage(R"([{"name": "controller", "InterpolationFactorController": {}},
                    {"name": "ball", "InterpolationObjectController": {}}])");
    auto& ball = stage.the<InterpolationObjectController>();
    float stepped = 0, seen = 0;
    ball.fixedUpdate.connect([&] {
        CHECK(ball.transform().localPosition().x == stepped);  // where the latest step left it
        ball.transform().setLocalPosition({++stepped, 0, 0});
    });
    const float step = engine::Time::fixedDelta;
    for (int frame = 0; frame < 40; ++frame) {
        const float before = seen;
        ball.run([](InterpolationObjectController& self, float& place) -> engine::Routine {
            co_await engine::nextFrame();
            place = self.transform().localPosition().x;
        }(ball, seen));
        stage.engine.step(step * 0.4);
        if (frame > 5) CHECK(seen - before == doctest::Approx(0.4).epsilon(0.01));
    }
    CHECK(stepped > 14);

    engine::takeLogLines();
    stage.engine.world.add("second").add<InterpolationFactorController>();
    stage.frames(1);
    CHECK(engine::takeLogLines().size() == 1);
    CHECK(stage.engine.world.findAll<InterpolationFactorController>().size() == 1);
}
