/*
 * Steps a small Stage through time and compares transforms, colours, calls and log lines with what
 * tweens, curves and animators should have made of them. Two little components, Dancer and Singer,
 * serve as witnesses for routines and for animation events. The animator tests read one shared
 * text of dances into an AnimationSet and hand it over before the dancer is shown. Time::scale and
 * the log are shared between tests, so a test that changes the scale puts it back, and one that
 * counts log lines empties the log first.
 */
#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Drawable.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

// The depth of 3 shows that moves given as Vec2 leave z alone.
const char* const card = R"([{"name": "card", "position": [1, 2, 3], "SpriteRenderer": {}}])";

class Dancer : public Component {
public:
    // Stays -1 until the routine has got past its tween.
    double arrivedAt = -1;

    Routine dance() {
        co_await tween(*this).moveTo(Vec2(5, 0), 0.5f);
        arrivedAt = Time::now;
    }
};
REGISTER(Dancer);

// Writes down what animation events call, and in finish() changes the state from inside such a
// call.
class Singer : public Component {
public:
    std::string song;
    Ref<Animator> animator;

    void sing(const std::string& line) { song += line + " "; }
    void finish() { animator->play("rest"); }

    // What is named here can be used from data: the scene's text fills in animator, and the dances
    // call sing and finish by name.
    FIELDS(animator)
    OPERATIONS(sing, finish)
};
REGISTER(Singer);

// Two layers that run side by side. The body needs both the trigger and an energy above 2 to jump,
// from whatever state it is in; the head follows the flag "big". Positions and scales are told
// relative to how the object rests: a hat of scale 2 grows to 4.
const char* const dances = R"({"layers": [
    {"name": "body", "states": [
        {"name": "rest", "seconds": 1, "loops": true,
         "tracks": {"rotation": {"shape": "Linear", "keys": [[0, 0], [1, 90]]}},
         "events": [{"at": 0, "call": "sing", "value": "la"}]},
        {"name": "jump", "seconds": 0.5, "fade": 0.2, "next": "rest",
         "tracks": {"position": [[0, [0, 0]], [0.25, [0, 2]], [0.5, [0, 0]]], "hat.active": [[0, false], [0.4, true]]}},
        {"name": "bow", "tracks": {"hat:SpriteRenderer.color": [[0, "#FF0000"], [0.5, "#0000FF"]]},
         "events": [{"at": 0.2, "call": "sing", "value": "hm"}, {"at": 0.5, "call": "finish"}]}],
     "transitions": [{"when": ["up", "energy > 2"], "to": "jump"}]},
    {"name": "head", "states": [{"name": "still"}, {"name": "grow", "tracks": {"hat.scale": [[0, 1], [1, 2]]}}],
     "transitions": [{"from": "still", "when": "big", "to": "grow"}, {"from": "grow", "when": "!big", "to": "still"}]}
]})";

// Fills the set from text through its class description. The file name serves for messages; faults
// in the text come out as a ReadError.
void readDances(AnimationSet& set, const std::string& text) {
    Reader reader("dances.json");
    readMembers(parseJson(text, "dances.json"), set, ClassInfo::of(typeid(AnimationSet)), reader);
}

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
    // A frame is a sixtieth of a second, so 0.3 seconds are 18 frames: after 17 nothing may have
    // ended, and the next one ends it all.
    stage.frames(17);
    CHECK_FALSE(isDone);
    stage.frames(1);
    CHECK(isDone);
    // Compared exactly, although OutBack shoots past its goal on the way: the last frame sets the
    // wished value itself.
    CHECK(object.transform.position() == Vec3(0.1f, 0.7f, 3));
    CHECK(object.transform.localAngle() == doctest::Approx(-170));
    CHECK(object.get<Drawable>()->color == Color(1, 1, 1, 0.3f));
    CHECK(values.size() == 18);
    CHECK(std::is_sorted(values.begin(), values.end()));
    CHECK(values.back() == 1);

    // Without any duration the goal is reached in the next frame. The depth keeps its scale of 1.
    tween(object).scaleTo(2, 0);
    stage.frames(1);
    CHECK(object.transform.localScale() == Vec3(2, 2, 1));
}

TEST_CASE("steps follow one another, go back, and come again from the same start") {
    Stage stage(card);
    Transform& place = stage.object("card").transform;
    int rounds = 0;
    // The delay passes once and is no part of the repeated round. A round takes 0.5 there and 0.5
    // back, so rounds end at 1.5, 2.5 and 3.5 seconds, and the last move ends at 4. The checks
    // below lie between these times.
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
    // Now 1.25 seconds in: x was 3 at 1 second and is half way back to 1.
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
    // Takes over from the first move, whose then() must stay silent even after its full second has
    // passed. Scaling is another matter and runs beside it.
    tween(object).moveTo(Vec2(0, 0), 0.2f);
    tween(object).scaleTo(1.5f, 0.4f);
    stage.seconds(1.5);
    CHECK(object.transform.position() == Vec3(0, 0, 3));
    CHECK_FALSE(hasOldOneEnded);

    // A punch in the middle of growing: it ends where the growing would have.
    tween(object).scaleTo(3, 0.4f).scaleTo(2, 0.2f);
    float largest = 0;
    // Punches of 0.4 seconds come every 0.13, so they overlap, and they go on until the growing is
    // about over. A punch that took the scale it met for the resting one would leave the object
    // too large.
    for (int i = 0; i < 5; ++i) {
        stage.seconds(0.13);
        tween(object).punchScale(Vec3(0.5f), 0.4f, 3);
    }
    // Forty frames are longer than a punch, so the last has died away by the end. More than 2.4 on
    // the way proves that it was to be seen at all.
    for (int i = 0; i < 40; ++i) {
        stage.frames(1);
        largest = std::max(largest, object.transform.localScale().x);
    }
    CHECK(object.transform.localScale() == Vec3(2, 2, 1));
    CHECK(largest > 2.4f);
}

TEST_CASE("tweens pause, rewind, and end with their object") {
    Stage stage(card);
    SceneObject& object = stage.object("card");
    tween(object).moveTo(Vec3(5, 4, 3), 1).ease(Ease::Linear);
    stage.seconds(0.5);
    CHECK(glm::distance(object.transform.position(), Vec3(3, 3, 3)) < 1e-3f);
    tweens().pause(object);
    stage.seconds(1);
    CHECK(object.transform.position().x == doctest::Approx(3));
    // Rewinding puts the object back at once, without a frame in between, and leaves it paused:
    // the whole second is played only after resume().
    tweens().rewind(object);
    CHECK(object.transform.position() == Vec3(1, 2, 3));
    tweens().resume(object);
    stage.seconds(1.1);
    CHECK(object.transform.position() == Vec3(5, 4, 3));

    tween(object).wait(0.1f).then([&] { object.hide(); });
    tween(object).rotateBy(1, 1e-5f).forever();  // a round takes a frame at least
    stage.seconds(0.2);
    CHECK(object.transform.position() == Vec3(5, 4, 3));
    CHECK_FALSE(object.isActive());

    // With time at a standstill the move must not begin, while the tween in real time goes on.
    Time::scale = 0;
    tween(object).moveTo(Vec2(0, 0), 0.5f);
    tween(object).scaleTo(2, 0.5f).inRealTime();
    stage.seconds(0.6);
    CHECK(object.transform.position().x == 5);
    CHECK(object.transform.localScale().x == 2);
    // Later tests use the same clock.
    Time::scale = 1;

    takeLogLines();
    int calls = 0;
    // A tween without length that goes on forever would never end within a frame; it takes one
    // turn per frame, so three frames make three calls.
    Tween endless = tween(object).value(0, 1, 0, [&](float) { ++calls; }).forever();
    // Throws in its first frame. One log line after three frames means that the tween was dropped
    // then, and the other one kept running.
    tween(object).value(0, 1, 1, [&](float) { throw std::runtime_error("oh"); });
    stage.frames(3);
    CHECK(calls == 3);
    CHECK(takeLogLines().size() == 1);
    world().destroy(object);
    stage.frames(1);
    // The handle outlives its object. Rewinding it must not bring the tween back to life, so at
    // most the one frame before may add a call.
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
    // doctest's epsilon is relative and adds 1 to the value, so this allows 0.15 seconds either
    // way.
    CHECK(dancer.arrivedAt - start == doctest::Approx(0.5).epsilon(0.1));
    CHECK(dancer.transform().position().x == 5);
}

TEST_CASE("a curve keeps its keys in order and never leaves them") {
    Curve curve;
    CHECK(curve.at(3) == 0);
    CHECK(curve.add(2, 10));
    CHECK(curve.add(0, 0));
    CHECK(curve.add(1, 8));
    // A second key at the same time is refused and the first one stays, as the 8 in the next line
    // shows.
    CHECK_FALSE(curve.add(1, 5));
    CHECK(curve.keys() == std::vector<Curve::Key>{{0, 0}, {1, 8}, {2, 10}});
    CHECK(curve.at(-1) == 0);
    // Half way between 0 and 8. Before the first key and after the last, the curve holds their
    // values.
    CHECK(curve.at(0.5f) == 4);
    CHECK(curve.at(9) == 10);

    curve.shape = Curve::Shape::Smooth;
    float last = 0;
    // The keys rise, so the smooth curve must never fall, nor swing beyond a key.
    for (float time = 0; time <= 2; time += 0.01f) {
        CHECK(curve.at(time) >= last);
        last = curve.at(time);
    }
    CHECK(curve.at(1) == 8);
    // Given in the wrong order on purpose: the curve sorts them itself.
    curve.setKeys({{4, 1}, {3, 2}});
    CHECK(curve.at(3) == 2);
}

TEST_CASE("an animator plays, fades, follows what it is told, and calls at the right time") {
    AnimationSet set;
    readDances(set, dances);
    // Hidden at first, so that the animator does not start before it has its animations.
    Stage stage(
        R"([{"name": "dancer", "position": [1, 1], "active": false, "Animator": {}, "Singer": {"animator": "."},
                     "children": [{"name": "hat", "scale": 2, "SpriteRenderer": {}}]}])");
    SceneObject& dancer = stage.object("dancer");
    Transform& place = dancer.transform;
    Transform& hat = dancer.child(0)->transform;
    auto& animator = stage.the<Animator>();
    auto& singer = stage.the<Singer>();
    animator.animations = &set;
    dancer.show();
    // A little over two and a half rounds: "la" is sung at 0, 1 and 2 seconds, and half of 90
    // degrees is 45.
    stage.seconds(2.51);
    CHECK(singer.song == "la la la ");
    CHECK(place.localAngle() == doctest::Approx(45).epsilon(0.05));

    // Into the jump the turning fades out; the jump is told from where the dancer rests.
    animator.setNumber("energy", 3);
    animator.trigger("up");
    stage.seconds(0.1);
    CHECK(animator.current() == "jump");
    CHECK_FALSE(hat.object().isActive());
    // Half of the 0.2 seconds of fading are over, so about half of the turning is left, neither
    // all nor none.
    CHECK(place.localAngle() > 10);
    CHECK(place.localAngle() < 35);
    stage.seconds(0.15);
    // At 0.25 seconds the jump is at its height: 2 above the resting 1.
    CHECK(place.localPosition().y > 2.5f);
    stage.seconds(0.3);
    CHECK(animator.current() == "rest");
    stage.seconds(1);
    CHECK(place.localPosition() == Vec3(1, 1, 0));
    // The state "rest" says nothing of the hat. It is back because a state that ends returns what
    // it moved.
    CHECK(hat.object().isActive());
    CHECK(animator.current() == "rest");  // one trigger, one jump

    // The other layer goes its own way, and gives back what it took.
    animator.setFlag("big", true);
    stage.seconds(1.5);
    CHECK(hat.localScale() == Vec3(4, 4, 1));
    animator.setFlag("big", false);
    stage.frames(2);
    CHECK(hat.localScale() == Vec3(2, 2, 1));

    // An event may itself choose what comes next.
    singer.song.clear();
    animator.play("bow");
    stage.seconds(0.3);
    // Playing the state that already runs does not start it afresh. Otherwise the red would still
    // be at 0.8 after the next 0.1 seconds, and finish would not have come by 0.6.
    animator.play("bow");
    stage.seconds(0.1);
    CHECK(singer.song == "hm ");
    CHECK(hat.object().get<Drawable>()->color.r < 0.5f);
    stage.seconds(0.2);
    CHECK(animator.current() == "rest");
    CHECK(hat.object().get<Drawable>()->color == Color::white());

    // Disabled it keeps its state; hidden and shown again it starts anew.
    animator.setFlag("big", true);
    stage.seconds(0.5);
    animator.setEnabled(false);
    stage.seconds(1);
    animator.setEnabled(true);
    CHECK(animator.current(1) == "grow");
    // Half of the growing makes 1.5 times 2, and the second spent disabled has not added to it.
    CHECK(hat.localScale().x == doctest::Approx(3).epsilon(0.1));
    dancer.hide();
    dancer.show();
    // Looked at before another frame passes: being shown again has itself brought back the first
    // state and the hat's own size.
    CHECK(animator.current(1) == "still");
    CHECK(hat.localScale().x == 2);
}

TEST_CASE("an animator that lacks what its file moves says so, and never plays") {
    AnimationSet set;
    readDances(set, dances);
    Stage stage(R"([{"name": "dancer", "active": false, "Animator": {}, "Singer": {}}])");
    auto& animator = stage.the<Animator>();
    animator.animations = &set;
    takeLogLines();
    stage.object("dancer").show();
    stage.seconds(0.1);
    const auto lines = takeLogLines();
    // Several frames have passed, yet the fault is told once.
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text.find("/dancer has no hat to move") != std::string::npos);
    CHECK_THROWS_WITH(animator.play("grow"), "/dancer has no hat to move");
    stage.seconds(0.1);
    // "rest" turns the dancer and needs no hat, but it does not play either: one missing part
    // stops the whole set.
    CHECK(stage.object("dancer").transform.localAngle() == 0);
}

TEST_CASE("a fault in an animation file is named with its place") {
    Stage stage;
    // Each pair holds the tracks of a single state and words that the message must contain. The
    // misspelt names are the faults under test.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"rotatoin": [[0, 1]]})", "rotatoin: an object has nothing named rotatoin that could move"},
        {R"({"a:Imagge.color": [[0, "#FFF"]]})", "there is no class Imagge"},
        {R"({"a:Image.colour": [[0, "#FFF"]]})", "Image has no field \"colour\""},
        {R"({"a:Image.color": [[0, "red"]]})", "a:Image.color[0]: a colour such as"},
        {R"({"a:Image.picture": [[0, "pictures/none.svg"]]})", "there is no file pictures/none.svg"},
        {R"({"rotation": [[1, 0], [0.5, 2]]})", "keys follow one another in time"},
    };
    for (auto& [tracks, message] : cases) {
        INFO(tracks);
        AnimationSet set;
        const std::string text =
            std::string(R"({"layers": [{"states": [{"name": "a", "tracks": )") + tracks + "}]}]}";
        CHECK_THROWS_WITH_AS(readDances(set, text), doctest::Contains(message), ReadError);
    }
    AnimationSet set;
    // A fault between states, found in a layer as a whole, and so named with the place of the
    // layer.
    CHECK_THROWS_WITH_AS(readDances(set, R"({"layers": [{"states": [{"name": "a", "next": "b"}]}]})"),
                         doctest::Contains("layers[0]: the layer has no state named b"), ReadError);
}

TEST_CASE("every mascot can do everything, and is itself again afterwards") {
    takeLogLines();
    for (const std::string name : {"wobbin", "zorbek", "pirla", "gondu"}) {
        INFO(name);
        Stage stage(R"([{"template": "templates/mascots/)" + name + R"(.json"}])");
        auto& animator = stage.the<Animator>();
        SceneObject& body = *animator.object().child("figure/body");
        const auto look = [&] {
            std::string shown;
            // Parts whose names begin with "eyes" are left out, so they may differ from one look
            // to the next.
            for (auto& part : body.children())
                if (part->isActive() && !part->name.starts_with("eyes")) shown += part->name + " ";
            return shown;
        };
        const std::string atRest = look();
        for (const char* state : {"wave", "jump", "cheer", "sad"}) {
            animator.play(state);
            stage.seconds(0.3);
            // The moods play on layer 1 and must find their own way back to "idle" within the 4
            // seconds that follow.
            CHECK(animator.current(1) == state);
            stage.seconds(4);
            CHECK(animator.current(1) == "idle");
            CHECK(look() == atRest);
            // The figure must have come down again too: its offset is measured, with a little room
            // for rounding.
            CHECK(glm::length(body.parent()->transform.localPosition()) < 1e-5f);
        }
        CHECK(animator.has("walk"));
    }
    CHECK(takeLogLines().empty());
}

TEST_CASE("a mascot on a canvas jumps as high as its twin in the world") {
    takeLogLines();
    Stage stage(R"([{"template": "templates/mascots/gondu.json", "name": "sprites"},
        {"name": "Canvas", "Canvas": {}, "children": [
            {"template": "templates/mascots/canvas/gondu.json", "name": "images"}]}])");
    for (const char* name : {"sprites", "images"}) stage.object(name).get<Animator>()->play("jump");
    stage.seconds(0.4);
    const auto height = [&](const char* name) {
        return stage.object(name).child("figure")->transform.localPosition().y;
    };
    // Also keeps the next check from being empty, as two mascots that never left the ground would
    // agree as well.
    CHECK(height("sprites") > 0.5f);
    // A canvas counts 100 units for one of the world: 0.6 up here is 60 up there.
    CHECK(height("images") == doctest::Approx(height("sprites") * 100));
    CHECK(takeLogLines().empty());
}
