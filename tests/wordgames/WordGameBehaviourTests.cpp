/*
 * Runs small behaviours on a bare Stage, in scenes written as JSON inside the tests. A test opens
 * its scene, sets a behaviour going by a direct call, a sent operation or an input event, lets
 * frames or seconds pass, and then reads transforms, clips and active flags. What a check sees
 * depends on how much time was run before it, so the waits belong to the test. The music test uses
 * a Tablet instead, because it needs a player whose settings outlive a restart.
 */
#include <set>

#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/SceneReader.h"
#include "engine/ui/Box.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "shared/BackgroundMusic.h"
#include "spare/LevelSelectionAnimation.h"
#include "tests/Stage.h"
#include "tests/playerdata/Tablet.h"
#include "wordgames/behaviours/TweenDraggables.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// children is the inside of a JSON list: objects parted by commas, without the brackets, which are
// added here.
std::string onCanvas(const std::string& children) {
    return R"([{"name": "Main Camera", "Camera": {}}, {"name": "Canvas", "Canvas": {}, "children": [)" +
           children + "]}]";
}

// A frame follows each event, so a press, a move and a release fed this way are not handled in the
// same frame.
void feed(Stage& stage, const InputEvent& event) {
    stage.engine.input.feed(event);
    stage.frames(1);
}

bool isNear(Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.01f; }

constexpr Vec2 middle{640, 360};

}  // namespace

TEST_CASE("a tapped thing squashes, comes back to its size however often, and then tells of it") {
    Stage stage(onCanvas(R"({"name": "thing", "AudioSource": {},
        "TweenOnlyClick": {"overrideObject": "face", "onClickClip": "sounds/touch.ogg", "animationDuration": 0,
                           "onCompleteClip": "sounds/right.ogg", "runOnComplete": "lamp:SceneObject.toggle"},
        "children": [{"name": "face", "scale": 2}, {"name": "lamp", "active": false}]})"));
    auto& feedback = stage.the<TweenOnlyClick>();
    const Transform& face = stage.object("face").transform;
    // The clicks come 3 frames apart, sooner than a squash may take. If one took its size from a
    // half-finished squash, the face would drift away from 2.
    for (int i = 0; i < 4; ++i) {
        feedback.ClickTween();
        stage.frames(3);
    }
    // The scene asks for a duration of 0, which is raised to 0.1.
    CHECK(feedback.animationDuration == 0.1f);
    CHECK(face.localScale().x > 2);
    CHECK(face.localScale().y < 2);
    CHECK(stage.the<AudioSource>().clip->name() == "touch");
    stage.seconds(0.2);
    CHECK(face.localScale() == Vec3(2, 2, 1));
    // The lamp starts off and is toggled, so an even number of runs would leave it off: the four
    // clicks must not tell of their end four times.
    CHECK(stage.object("lamp").isActive());
    CHECK(stage.the<AudioSource>().clip->name() == "right");
}

TEST_CASE("a dragged word follows the finger with its sounds, and is back when it is let go") {
    Stage stage(onCanvas(R"({"name": "word", "Image": {}, "AudioSource": {}, "WordGameDragAndDrop": {},
        "TweenDraggables": {"canDrag": true, "onlyPlayOnBeginDrag": true, "onBeginDragClip": "sounds/drag.ogg",
                            "onDragClip": "sounds/step.ogg", "onEndDragClip": "sounds/drop.ogg"}})"));
    const Transform& word = stage.object("word").transform;
    feed(stage, PointerPressed{0, middle});
    feed(stage, PointerMoved{0, {900, 500}});
    CHECK(isNear(word.position(), stage.the<Camera>().toWorld({900, 500})));
    // onlyPlayOnBeginDrag keeps the step sound out, so after a move the clip is still the one from
    // the start of the drag.
    CHECK(stage.the<AudioSource>().clip->name() == "drag");
    feed(stage, PointerReleased{0, {900, 500}});
    CHECK(isNear(word.position(), Vec3(0)));
    CHECK(stage.the<AudioSource>().clip->name() == "drop");
}

TEST_CASE("an object of the world is dragged by where it was taken, but not with two fingers down") {
    Stage stage(R"([{"name": "Main Camera", "Camera": {"size": 3.6}},
                    {"name": "ball", "BoxCollider": {"size": [3, 3]}, "DragObject": {}}])");
    const Transform& ball = stage.object("ball").transform;
    feed(stage, PointerPressed{0, middle + Vec2(50, 0), true});
    feed(stage, PointerMoved{0, middle + Vec2(100, 0)});
    feed(stage, PointerMoved{0, middle + Vec2(300, 100)});
    // The grip is taken at the first move, not at the press. From there the finger goes from (100,
    // 0) to (300, 100), and 200 and 100 pixels make 2 and 1 units.
    CHECK(isNear(ball.position(), {2, 1, 0}));
    feed(stage, PointerPressed{1, {10, 10}, true});
    // Finger 0 goes on moving, but while finger 1 is down the ball has to stay where it was.
    feed(stage, PointerMoved{0, middle});
    CHECK(isNear(ball.position(), {2, 1, 0}));
}

TEST_CASE("a level's place comes forward for its dialog, and goes back when that closes") {
    Stage stage(onCanvas(R"(
        {"name": "shade", "active": false, "Image": {}},
        {"name": "place", "rotation": 20, "scale": 0.5, "Box": {"position": [-300, 100]}, "Canvas": {},
         "LevelSelectionAnimation": {"dialogPopup": "dialog", "canvas": ".", "backgroundColorObj": "shade"}},
        {"name": "dialog", "active": false, "Image": {},
         "DialogPopup": {"largeBackground": ".", "innerDialog": "card", "largeBackgroundAlpha": 0.6},
         "children": [{"name": "card", "Image": {}}]})"));
    auto& place = stage.the<LevelSelectionAnimation>();
    const Vec3 rest = place.transform().position();
    const Transform& card = stage.object("card").transform;
    place.FocusLevel();
    stage.object("dialog").show();
    stage.frames(1);
    // After one frame the card is still far below its place, from where it slides up.
    CHECK(card.localPosition().y < -1000);
    stage.seconds(0.6);
    CHECK(card.localPosition().y == doctest::Approx(0));
    CHECK(stage.object("dialog").get<Image>()->color == Color{0, 0, 0, 0.6f});
    CHECK(isNear(place.transform().position(), {2, 2, 0}));
    CHECK(place.canvas->sortingOrder == 3);

    place.FocusLevel();  // mustn't take this for where it rests
    // Only the dialog is told to close; the shade and the place have to follow by themselves.
    stage.the<DialogPopup>().CloseDialog();
    stage.seconds(0.6);
    CHECK_FALSE(stage.object("dialog").isActive());
    CHECK_FALSE(stage.object("shade").isActive());
    CHECK(isNear(place.transform().position(), rest));
    CHECK(place.transform().localAngle() == doctest::Approx(20));
    CHECK(place.transform().localScale().x == 0.5f);
    CHECK(place.canvas->sortingOrder == 0);

    // After the way back, the place must be ready to come forward again.
    place.FocusLevel();
    CHECK(stage.object("shade").isActive());
}

TEST_CASE("a word game's music button is remembered, and a scene may silence the music") {
    Tablet tablet;
    // Closes scenes from the front until at most one is left, then adds a new one with the music,
    // the off sign and the given objects.
    auto open = [&](const std::string& more) {
        while (world().scenes().size() > 1) world().closeScene(*world().scenes().front());
        auto root = SceneObject::makeSceneRoot("Game");
        const std::string objects = R"([
            {"name": "music", "BackgroundMusic": {},
             "AudioSource": {"clip": "sounds/start-tune.ogg", "playWhenShown": true}},
            {"name": "off", "active": false, "ToggleAnimation": {}}, )" +
                                    more + "]";
        // The root is filled first, because openScene then takes it over and root can't be used
        // after the move.
        readScene(Json{{"objects", parseJson(objects, "Game")}}, "Game", *root);
        world().openScene(std::move(root));
        tablet.seconds(0.1);
    };
    auto press = [&] {
        // One press of the button stands for both operations, in this order.
        for (const char* operation : {"ToggleMuteUnmute", "ToggleMusic"})
            world().findByName("button")->send(operation);
        tablet.seconds(0.5);
    };
    auto isPlaying = [] { return BackgroundMusic::find()->audioSource->isPlaying(); };
    // The object is in the scene from the start, so this works only because findByName passes over
    // inactive objects.
    auto showsOff = [] { return world().findByName("off") != nullptr; };
    const std::string button = R"({"name": "button", "MuteAudioToggle": {"musicOff": "off"}})";

    open(button);
    CHECK((isPlaying() && !showsOff()));
    press();
    CHECK((!isPlaying() && showsOff()));
    // The scene opened next can know of the choice only from what was stored for the player.
    tablet.restart();
    open(button);
    CHECK((!isPlaying() && showsOff()));
    press();
    CHECK((isPlaying() && !showsOff()));

    open(R"({"name": "quiet", "MuteSongForThisScene": {}})");
    CHECK_FALSE(isPlaying());
    // The silence belongs to the scene and must not be stored as the player's own choice.
    CHECK_FALSE(tablet.player().muteBackgroundSound);
}

TEST_CASE("the small helpers of word games arrange their scene") {
    const std::string scene = onCanvas(R"(
        {"name": "top", "KelvaroUIHelper": {"setObjectAsLastSyblingOnStart": true}},
        {"name": "view", "Box": {}, "ResizeViewPort": {}},
        {"name": "grid", "Grid": {"cellSize": [10, 70]}, "AdjustLayout": {"gridLayoutGroup": "."}},
        {"name": "empty", "ShowRandomObjectOnStart": {}},
        {"name": "choice", "ShowRandomObjectOnStart": {},
         "children": [{"name": "a", "active": false}, {"name": "b", "active": false}]})");
    Stage stage(scene);
    // The canvas has five children, numbered 0 to 4, so the first one has moved to the end.
    CHECK(stage.object("top").siblingIndex() == 4);
    CHECK(stage.object("view").get<Box>()->size.y == doctest::Approx(-355.56).epsilon(0.001));
    // The calls switch between two widths: 10 becomes 650, then 500, then 650 again, while the
    // height stays 70.
    for (const float width : {650, 500, 650}) {
        stage.object("grid").send("changeLayout");
        CHECK(stage.the<Grid>().cellSize == Vec2(width, 70));
    }
    std::set<bool> chosen;
    // Just one of the two may be shown each time. An even choice would give the same one in all 12
    // openings only once in 2048 tries, so both should turn up.
    for (int i = 0; i < 12; ++i) {
        stage.open(scene);
        CHECK(stage.object("a").isActive() != stage.object("b").isActive());
        chosen.insert(stage.object("a").isActive());
    }
    CHECK(chosen.size() == 2);
}

TEST_CASE("a help picture goes away by itself each time, and a button may change the scene") {
    Stage stage(
        R"([{"name": "help", "HelpImageScript": {"helpLengthTimer": 1}}, {"name": "door", "ChangeScene": {}}])",
        160, 90);
    // The second time shows that the timer starts anew with each showing. At a length of 1 s the
    // picture must be there after 0.9 s and gone after 1.1 s.
    for (int time = 0; time < 2; ++time) {
        stage.object("help").show();
        stage.seconds(0.9);
        CHECK(stage.object("help").isActive());
        stage.seconds(0.2);
        CHECK_FALSE(stage.object("help").isActive());
    }
    stage.object("door").send("goToScene", std::string("SpellingGame_Food"));
    stage.frames(2);
    CHECK(scenes().activeName() == "SpellingGame_Food");
}

TEST_CASE("keys shape a mouth, whose animator keeps its state while it is hidden") {
    Stage stage("[]", 160, 90);
    AnimationSet shapes;
    Reader reader("shapes");
    readMembers(
        Json::parse(
            R"({"layers": [{"states": [{"name": "Base Layer", "seconds": 1}, {"name": "wide", "seconds": 1}],
                                            "transitions": [{"to": "wide", "when": ["X > 0.9", "Y < -0.9"]}]}]})"),
        shapes, ClassInfo::of(typeid(AnimationSet)), reader);
    // The set is read from text here, so onLoaded is called by hand, once the members are filled.
    shapes.onLoaded();
    stage.open(
        R"([{"name": "mouth", "active": false, "Animator": {}, "FixAnimation": {}, "FaceMovement": {"mouthAnimator": "."}}])");
    SceneObject& mouth = stage.object("mouth");
    auto& animator = stage.the<Animator>();
    // The mouth is still inactive, so the animator has its states before it is first shown.
    animator.animations = &shapes;
    mouth.show();
    feed(stage, KeyPressed{{.key = "a"}});
    CHECK(animator.current() == "Base Layer");
    feed(stage, KeyPressed{{.key = "f"}});
    // The only transition needs X above 0.9 and Y below -0.9 at once, which f brings about and a
    // does not.
    CHECK(animator.current() == "wide");
    // No transition leads back to the first state, so the mouth stays wide under another key.
    feed(stage, KeyPressed{{.key = "q"}});

    mouth.hide();
    mouth.show();
    stage.frames(1);
    CHECK(animator.current() == "wide");
    // Switching this off puts the animator back into its first state at once, as no frame runs
    // before the check.
    mouth.get("FixAnimation")->setEnabled(false);
    CHECK(animator.current() == "Base Layer");
}
