#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Drawable.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

const char* const card = R"([{"name": "card", "position": [1, 2, 3], "SpriteRenderer": {}}])";

class Dancer : public Component {
public:
    double arrivedAt = -1;

    Routine dance() {
        co_await tween(*this).moveTo(Vec2(5, 0), 0.5f);
        arrivedAt = Time::now;
    }
};
REGISTER(Dancer);

}  // namespace

TEST_CASE("a tween reaches exactly what it was asked for, and tells each value on the way") {
    Stage stage(card);
    SceneObject& object = stage.object("card");
    std::vector<float> values;
    bool isDone = false;
    tween(object).moveTo(Vec2(0.1f, 0.7f), 0.3f).ease(Ease::OutBack).then([&] { isDone = true; });
    tween(object).rotateTo(-170, 0.3f);
    tween(object).fadeTo(0.3f, 0.3f);
    tween(object).value(0, 1, 0.3f, [&](float value) { values.push_back(value); });
    stage.frames(17);
    CHECK_FALSE(isDone);
    stage.frames(1);
    CHECK(isDone);
    CHECK(object.transform.position() == Vec3(0.1f, 0.7f, 3));
    CHECK(object.transform.localAngle() == doctest::Approx(-170));
    CHECK(object.get<Drawable>()->color == Color(1, 1, 1, 0.3f));
    CHECK(values.size() == 18);
    CHECK(std::is_sorted(values.begin(), values.end()));
    CHECK(values.back() == 1);

    tween(object).scaleTo(2, 0);
    stage.frames(1);
    CHECK(object.transform.localScale() == Vec3(2, 2, 1));
}

TEST_CASE("steps follow one another, go back, and come again from the same start") {
    Stage stage(card);
    Transform& place = stage.object("card").transform;
    int rounds = 0;
    Tween walk = tween(place.object())
                     .delay(0.5f)
                     .moveBy({2, 0, 0}, 0.5f)
                     .ease(Ease::Linear)
                     .back()
                     .then([&] { ++rounds; })
                     .repeat(3)
                     .moveBy({0, 1, 0}, 0.5f);
    stage.seconds(0.5);
    CHECK(place.position().x == doctest::Approx(1));
    stage.seconds(0.25);
    CHECK(place.position().x == doctest::Approx(2));
    stage.seconds(0.5);
    CHECK(place.position().x == doctest::Approx(2));
    stage.seconds(1.5);
    CHECK(rounds == 2);
    stage.seconds(1);
    CHECK(rounds == 3);
    CHECK(walk.isRunning());
    stage.seconds(0.5);
    CHECK(place.position() == Vec3(1, 3, 3));
    CHECK_FALSE(walk.isRunning());
}

TEST_CASE("the later move wins, and punches leave no trace") {
    Stage stage(card);
    SceneObject& object = stage.object("card");
    bool hasOldOneEnded = false;
    tween(object).moveTo(Vec2(9, 9), 1).then([&] { hasOldOneEnded = true; });
    stage.seconds(0.3);
    tween(object).moveTo(Vec2(0, 0), 0.2f);
    tween(object).scaleTo(1.5f, 0.4f);
    stage.seconds(1.5);
    CHECK(object.transform.position() == Vec3(0, 0, 3));
    CHECK_FALSE(hasOldOneEnded);

    // A punch in the middle of growing: it ends where the growing would have.
    tween(object).scaleTo(3, 0.4f).scaleTo(2, 0.2f);
    float largest = 0;
    for (int i = 0; i < 5; ++i) {
        stage.seconds(0.13);
        tween(object).punchScale(Vec3(0.5f), 0.4f, 3);
    }
    for (int i = 0; i < 40; ++i) {
        stage.frames(1);
        largest = std::max(largest, object.transform.localScale().x);
    }
    CHECK(object.transform.localScale() == Vec3(2, 2, 1));
    CHECK(largest > 2.4f);
}

TEST_CASE("tweens pause, rewind, follow points, and end with their object") {
    Stage stage(card);
    SceneObject& object = stage.object("card");
    tween(object).moveAlong({{1, 4, 3}, {5, 4, 3}}, 1, Tween::Path::Straight).ease(Ease::Linear);
    stage.seconds(0.5);
    CHECK(glm::distance(object.transform.position(), Vec3(2, 4, 3)) < 1e-3f);  // half the way, by length
    tweens().pause(object);
    stage.seconds(1);
    CHECK(object.transform.position().x == doctest::Approx(2));
    tweens().rewind(object);
    CHECK(object.transform.position() == Vec3(1, 2, 3));
    tweens().resume(object);
    stage.seconds(1.1);
    CHECK(object.transform.position() == Vec3(5, 4, 3));

    Time::scale = 0;
    tween(object).moveTo(Vec2(0, 0), 0.5f);
    tween(object).scaleTo(2, 0.5f).inRealTime();
    stage.seconds(0.6);
    CHECK(object.transform.position().x == 5);
    CHECK(object.transform.localScale().x == 2);
    Time::scale = 1;

    takeLogLines();
    int calls = 0;
    Tween endless = tween(object).value(0, 1, 0, [&](float) { ++calls; }).forever();
    tween(object).value(0, 1, 1, [&](float) { throw std::runtime_error("oh"); });
    stage.frames(3);
    CHECK(calls == 3);
    CHECK(takeLogLines().size() == 1);
    world().destroy(object);
    stage.frames(1);
    endless.rewind();
    stage.frames(3);
    CHECK(calls <= 4);
    CHECK_FALSE(endless.isRunning());
}

TEST_CASE("a routine can wait for a tween") {
    Stage stage(R"([{"name": "d", "Dancer": {}}])");
    auto& dancer = stage.the<Dancer>();
    const double start = Time::now;
    dancer.run(dancer.dance());
    stage.seconds(1);
    CHECK(dancer.arrivedAt - start == doctest::Approx(0.5).epsilon(0.1));
    CHECK(dancer.transform().position().x == 5);
}
