/*
 * Leads components, scenes, templates and routines through their lives and checks the order in
 * which things happen. Diary and Waiter serve as probes: they append to a string at each hook or
 * step, and a test compares that string after some frames. The pages are shared by all Diaries,
 * which shows the order across objects but means that they must be cleared before a new stretch is
 * compared. The tests of faults and templates call the readers directly and run no frames.
 */
#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneReader.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

/// Writes down what happens to it.
class Diary : public Component {
public:
    static inline std::string pages;
    std::string onStartDo;
    Ref<Diary> other;
    std::array<Ref<Diary>, 2> ends;
    Event<int> onFull;

    void write(const std::string& word) { pages += object().name + "." + word + " "; }
    void onCreate() override { write("create"); }
    void onEnable() override { write("enable"); }
    void onStart() override {
        write("start");
        // Calls an operation by its name, so a scene file can make a Diary fail or leave in the
        // middle of starting.
        if (!onStartDo.empty()) object().send(onStartDo);
    }
    void onDisable() override { write("disable"); }
    void onDestroy() override { write("destroy"); }

    void leave() { world().destroy(object()); }
    void fail() { throw std::runtime_error("no ink"); }
    void sum(int number) { write(std::to_string(number)); }

    FIELDS(onStartDo, other, ends, onFull)
    OPERATIONS(write, leave, fail, sum)

    std::string read() { return std::exchange(pages, {}); }
};
REGISTER(Diary);

class Waiter : public Component {
public:
    std::string steps;
    bool isReady = false;

    Routine inner() {
        steps += "i";
        co_await seconds(0.1);
        steps += "I";
    }
    Routine outer() {
        steps += "o";
        co_await inner();
        steps += "O";
        co_await until([this] { return isReady; });
        // The routine stops itself here but isn't cut off on the spot: it runs on to the next
        // co_await, so "s" is still written and "never" is not.
        stopRoutines();
        steps += "s";
        co_await nextFrame();
        steps += "never";
    }
    void add(const std::string& step) { steps += step; }
};
REGISTER(Waiter);

}  // namespace

TEST_CASE("components live in order, and a scene is created before it is enabled before it starts") {
    Diary::pages.clear();
    Stage stage(R"-([{"name": "a", "Diary": {}, "children": [{"name": "b", "Diary": {}}]},
                    {"name": "c", "active": false, "Diary": {}}])-");
    // Each phase covers the whole scene before the next begins, parents ahead of children. The
    // inactive c isn't even created until it is shown.
    CHECK(Diary::pages == "a.create b.create a.enable b.enable a.start b.start ");

    Diary::pages.clear();
    stage.object("c").show();
    CHECK(Diary::pages == "c.create c.enable ");  // starting is for the next frame
    stage.frames(1);
    stage.object("a").hide();
    CHECK(Diary::pages == "c.create c.enable c.start a.disable b.disable ");

    Diary::pages.clear();
    Ref<SceneObject> doomed = &stage.object("a");
    stage.engine.world.destroy(*doomed);
    // A destroyed object takes its children along and can't be found from then on, though
    // references to it hold until the frame ends. Both were hidden already, so no second disable
    // is written.
    CHECK(stage.engine.world.findByName("b", true) == nullptr);
    CHECK(doomed);  // until the end of the frame
    stage.frames(1);
    CHECK_FALSE(doomed);
    CHECK(Diary::pages == "a.destroy b.destroy ");

    Diary::pages.clear();
    for (const char* name : {"x", "y", "z"}) stage.object("c").addChild(name).add<Diary>();
    // The children leave c at once, but their hooks wait for the frame. Then each is disabled and
    // destroyed before the next has its turn.
    stage.object("c").clear();
    CHECK(stage.object("c").childCount() == 0);
    stage.frames(1);
    CHECK(Diary::pages.ends_with("x.disable x.destroy y.disable y.destroy z.disable z.destroy "));
}

TEST_CASE("a component may destroy itself or fail in a hook, and the rest goes on") {
    takeLogLines();
    Stage stage(R"-([{"name": "a", "Diary": {"onStartDo": "fail"}},
                    {"name": "b", "Diary": {"onStartDo": "leave"}}, {"name": "c", "Diary": {}}])-");
    // The one that left is gone, while the one that failed stays: an exception in a hook costs a
    // line in the log and no more.
    CHECK(stage.engine.world.findAll<Diary>().size() == 2);
    const auto lines = takeLogLines();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].text == "Diary.onStart on /a: no ink");
}

TEST_CASE("a copy refers to its own parts and keeps the calls that the file bound") {
    Stage stage(R"-([{"name": "a", "Diary": {"other": "b", "ends": ["a", "outside"],
                                             "onFull": ["b:Diary.sum(5)", "b:Diary.sum"]},
                     "children": [{"name": "b", "Diary": {"other": "outside"}}]},
                    {"name": "outside", "Diary": {}}])-");
    // References to objects within the copied part, here a itself and b, lead to their twins in
    // the copy; those to "outside" stay as they are.
    SceneObject& copy = stage.engine.world.copy(stage.object("a"));
    auto* twin = copy.get<Diary>();
    CHECK(twin->other == copy.child(0)->get<Diary>());
    CHECK(twin->ends[0] == twin);
    CHECK(twin->ends[1] == stage.object("outside").get<Diary>());
    CHECK(twin->other->other == stage.object("outside").get<Diary>());
    Diary::pages.clear();
    // The new name proves whose child is called: the original would write "b.5". The 5 is fixed in
    // the file, whereas the call without an argument gets the event's 7.
    copy.child(0)->name = "copy";
    twin->onFull(7);
    CHECK(Diary::pages == "copy.5 copy.7 ");
}

TEST_CASE("routines wait, nest and end with their object, delayed calls come all the same") {
    Stage stage(R"-([{"name": "w", "Waiter": {}}])-");
    auto& waiter = stage.the<Waiter>();
    waiter.run(waiter.outer());
    // A routine runs at once up to its first wait, and so does one that is awaited, so both
    // letters are there before any frame has passed.
    CHECK(waiter.steps == "oi");
    stage.seconds(0.2);
    CHECK(waiter.steps == "oiIO");
    waiter.isReady = true;
    stage.seconds(0.2);
    CHECK(waiter.steps == "oiIOs");  // whoever stops itself runs on to its next wait

    waiter.steps.clear();
    waiter.run(waiter.inner());
    waiter.callLater(&Waiter::add, 0.2f, std::string("second"));
    waiter.callLater(&Waiter::add, 0.1f, std::string("first "));
    // Hiding ends the routine, so its "I" is missing below. The two calls come anyway, in the
    // order of their times and not of their requests.
    waiter.object().hide();
    stage.seconds(0.3);
    CHECK(waiter.steps == "ifirst second");
}

TEST_CASE("a fault in a scene file is named with its place") {
    Stage stage;
    const std::pair<const char*, const char*> cases[] = {
        {R"-([{"name": "a", "Diery": {}}])-", "there is no class of that name"},
        {R"-([{"name": "a", "Diary": {"ohter": "."}}])-", "a.Diary: there is no field \"ohter\""},
        {R"-([{"name": "a", "Diary": {"other": "b"}}])-", "a.Diary.other: there is no object b"},
        {R"-([{"name": "a", "Diary": {"onStartDo": 5}}])-", "onStartDo: a text is wanted, not 5"},
        {R"-([{"name": "a", "Diary": {"onFull": "Diary.summ"}}])-", "Diary has no operation summ"},
        {R"-([{"name": "a", "Diary": {"onFull": "Diary.sum(x)"}}])-", "a number is wanted, not x"},
        {R"-([{"name": "a", "colour": "red"}])-", "a.colour: an object has no member of that name"},
        {R"-([{"name": "a", "position": ["far", 0]}])-", "a.position[0]: a number is wanted, not \"far\""},
        {R"-([{"template": "templates/none.json"}])-", "templates/none.json: there is no such file"},
    };
    for (auto& [objects, message] : cases) {
        INFO(objects);
        std::string error;
        auto root = SceneObject::makeSceneRoot("x");
        try {
            readScene(Json{{"objects", Json::parse(objects)}}, "scenes/x.json", *root);
        } catch (const ReadError& thrown) {
            error = thrown.what();
        }
        // If nothing was thrown, error is still empty and the search fails, so a fault that goes
        // unnoticed fails the test too.
        CHECK_MESSAGE(error.find(message) != std::string::npos, error);
    }
}

TEST_CASE("templates are made of templates, each refers to its own parts, and none to itself without end") {
    TemporaryFolder folder;
    const Assets assets(folder.path);
    // The stream is a temporary that closes its file at the end of the statement, so the file is
    // complete when it is read.
    std::ofstream(folder.path / "leaf.json") << R"({"name": "leaf", "Diary": {"other": "."}})";
    std::ofstream(folder.path / "twig.json") << R"({
        "name": "twig", "Diary": {"other": "left", "ends": ["/right:Diary", "./left"]}, "children": [
            {"template": "leaf.json", "name": "left"},
            {"template": "leaf.json", "name": "right", "Diary": {"other": "../left"}}]})";
    std::ofstream(folder.path / "branch.json") << R"({"template": "twig.json", "name": "branch",
        "set": {"left.active": false, "right:Diary.onStartDo": "leave", ":Diary.other": "./right"}})";
    auto root = SceneObject::makeSceneRoot("tree");
    readScene(Json::parse(R"({"objects": [{"template": "branch.json", "set": {"left.tag": "x"}},
                                          {"template": "twig.json", "Diary": {"other": "branch/right"}}]})"),
              "tree", *root);
    SceneObject &branch = *root->child(0), &twig = *root->child(1);
    auto* diary = branch.get<Diary>();
    Diary *left = branch.child("left")->get<Diary>(), *right = branch.child("right")->get<Diary>();
    // The twig says "left", but the branch built on it sets "./right", and the outer template
    // wins.
    CHECK(diary->other == right);
    // A path that begins with a slash starts at the top of its template, not of the scene.
    CHECK(diary->ends == std::array<Ref<Diary>, 2>{right, left});
    // The "." of the leaf means whichever object is made from it. The twig replaces it for its
    // right leaf but not for its left one.
    CHECK(left->other == left);
    CHECK(right->other == left);
    CHECK(right->onStartDo == "leave");
    CHECK_FALSE(left->object().isActive());
    CHECK(left->object().tag == "x");
    // The scene itself can refer into the parts of another template's object, here the right leaf
    // of the branch.
    CHECK(twig.get<Diary>()->other == right);

    // The egg holds a hen as its child and the hen is built on the egg, a circle through two files
    // that reading would follow without end.
    std::ofstream(folder.path / "egg.json") << R"({"children": [{"template": "hen.json"}]})";
    std::ofstream(folder.path / "hen.json") << R"({"template": "egg.json"})";
    CHECK_THROWS_WITH_AS(readTemplate(assets.json("hen.json"), "hen.json"),
                         doctest::Contains("this template holds itself"), ReadError);
}

TEST_CASE("scenes take turns, and whoever listens hears which one is the active one") {
    Stage stage;
    std::string heard;
    Scenes& scenes = stage.engine.scenes;
    scenes.onActiveChanged.connect([&](auto from, auto to) { heard += from + ">" + to + " "; });
    scenes.onUnloaded.connect([&](auto name, auto) { heard += "-" + name + " "; });
    scenes.onLoaded.connect([&](auto, auto name, auto) { heard += "+" + name + " "; });
    auto beside = scenes.load("LoadingScene", LoadMode::Additive);
    auto unknown = scenes.load("Nowhere");
    stage.frames(1);
    // Loading a scene beside the first leaves the active one as it was, so no change is told. The
    // unknown scene is never announced; its failure shows in what load returned.
    CHECK(heard == "+LoadingScene ");
    CHECK(unknown->hasFailed);
    scenes.unload("Stage");
    scenes.unload("LoadingScene");  // the last one stays
    stage.frames(1);
    // The active scene is unloaded first, and then the remaining one is told to have taken its
    // place.
    CHECK(heard == "+LoadingScene -Stage Stage>LoadingScene ");
    // Empties the log, so that lines from this test don't turn up in a later one.
    takeLogLines();
}
