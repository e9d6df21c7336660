/*
 * Puts components through their whole life while one of them upsets the scene from inside a hook,
 * and checks that no hook comes twice, too early or too late. Each Imp keeps flags of what has
 * happened to it and checks them in its hooks and its destructor. The first case plays every trick
 * in every hook, and a shared count shows at the end that no Imp is left. The second case does the
 * like for coroutines still waiting when their Tasks object goes.
 */
#include <latch>

#include "engine/core/Log.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

/// Plays a trick in one of its hooks, and watches that its own life keeps its order.
class Imp : public Component {
public:
    // Shared by all Imps, so it has to be set before a scene opens, as the create hook may already
    // play it.
    static inline std::function<void(Imp&)> trick;
    static inline int living = 0;
    std::string when;  // the hook

    Imp() { ++living; }
    ~Imp() override {
        --living;
        // An Imp that was never created must not hear of its destruction, and one that was created
        // must have heard of it.
        CHECK(isCreated == isDestroyed);
        CHECK_FALSE(isOn);
    }

    void onCreate() override {
        CHECK_FALSE(std::exchange(isCreated, true));
        playIn("create");
    }
    void onEnable() override {
        CHECK(isCreated);
        CHECK_FALSE(isDestroyed);
        CHECK_FALSE(std::exchange(isOn, true));
        playIn("enable");
    }
    void onStart() override {
        CHECK(isOn);
        // Unlike onEnable, this may come only once in a life, however often the component goes off
        // and on.
        CHECK_FALSE(std::exchange(hasStarted, true));
        playIn("start");
    }
    void onFrame() override {
        CHECK(isOn);
        CHECK(hasStarted);
        playIn("frame");
    }
    void onDisable() override {
        CHECK(std::exchange(isOn, false));
        playIn("disable");
    }
    void onDestroy() override {
        CHECK_FALSE(isOn);
        CHECK_FALSE(std::exchange(isDestroyed, true));
        playIn("destroy");
    }

    Routine blink() {
        while (true) {
            co_await nextFrame();
            // The loop has no end of its own, so the engine must stop resuming it once the
            // component is destroyed.
            CHECK_FALSE(isDestroyed);
        }
    }
    void poke() { CHECK_FALSE(isDestroyed); }

    FIELDS(when)

private:
    void playIn(std::string_view hook) {
        if (when != hook) return;
        // Cleared before the trick, because a trick may lead back into the same hook: going off
        // and on in onEnable would otherwise play again without end.
        when.clear();
        trick(*this);
    }

    bool isCreated = false, isOn = false, hasStarted = false, isDestroyed = false;
};
REGISTER(Imp);

// Falls back to the Imp's own object once the sibling is gone.
SceneObject& sibling(Imp& imp) {
    SceneObject* found = world().findByName("sibling");
    return found ? *found : imp.object();
}

}  // namespace

TEST_CASE("whatever a component does in a hook, everything lives in order") {
    const std::pair<const char*, void (*)(Imp&)> tricks[] = {
        {"destroys itself", [](Imp& imp) { world().destroy(imp); }},
        {"destroys its object", [](Imp& imp) { world().destroy(imp.object()); }},
        {"destroys its parent", [](Imp& imp) { world().destroy(*imp.object().parent()); }},
        {"destroys a sibling", [](Imp& imp) { world().destroy(sibling(imp)); }},
        {"hides and shows its object", [](Imp& imp) { imp.object().hide(), imp.object().show(); }},
        {"goes off and on", [](Imp& imp) { imp.setEnabled(false), imp.setEnabled(true); }},
        {"turns others off and on",
         [](Imp&) {
             for (Imp* other : world().findAll<Imp>(true)) other->setEnabled(false), other->setEnabled(true);
         }},
        {"moves out", [](Imp& imp) { imp.object().setParent(nullptr); }},
        {"moves its child out", [](Imp& imp) { imp.object().child(0)->setParent(nullptr); }},
        {"takes a sibling in",
         [](Imp& imp) {
             // Without a sibling the object would be made its own parent.
             if (&sibling(imp) != &imp.object()) sibling(imp).setParent(&imp.object());
         }},
        {"adds a component", [](Imp& imp) { imp.object().add<Imp>(); }},
        {"adds a child", [](Imp& imp) { imp.object().addChild("new").add<Imp>(); }},
        {"shows a hidden child", [](Imp& imp) { imp.object().child("hidden")->show(); }},
        {"makes an object", [](Imp&) { world().add("new").add<Imp>(); }},
        {"copies its object", [](Imp& imp) { world().copy(imp.object()); }},
        {"keeps its object", [](Imp& imp) { world().keep(imp.object()); }},
        {"begins something that takes time",
         [](Imp& imp) {
             for (Imp* other : imp.object().getAll<Imp>()) other->run(other->blink());
             imp.run(imp.blink());
             imp.callLater(&Imp::poke, 0);
         }},
        {"destroys its object and moves it",
         [](Imp& imp) {
             world().destroy(imp.object());
             imp.object().setParent(nullptr);
             world().keep(imp.object());
         }},
        {"loads a scene", [](Imp&) { scenes().load("nowhere"); }},
    };
    {
        // The stage ends with this block, so that the Imps it still holds are gone before they are
        // counted.
        Stage stage;
        for (auto& [name, trick] : tricks) {
            Imp::trick = trick;
            for (const std::string when : {"create", "enable", "start", "frame", "disable", "destroy"}) {
                INFO("in its hook " << when << " a component " << name);
                stage.open(R"([{"name": "parent", "Imp": {}, "children": [
                    {"name": "imp", "Imp": {"when": ")" +
                           when + R"("}, "children": [
                        {"name": "child", "Imp": {}}, {"name": "hidden", "active": false, "Imp": {}}]},
                    {"name": "sibling", "Imp": {}}]}])");
                stage.frames(1);
                // A Ref turns empty when its object goes, which the trick may bring about at any
                // step. Hiding leads to the disable hook, and destroying to the destroy hook.
                if (Ref<SceneObject> imp = stage.engine.world.findByName("imp")) {
                    imp->hide();
                    imp->show();
                    stage.frames(1);
                    if (imp) stage.engine.world.destroy(*imp);
                }
                stage.frames(2);
            }
        }
        // This one plays while the stage closes, when the destroy hook still makes an object and
        // asks for the active scene.
        Imp::trick = [](Imp&) { world().add("at the very end").add<Imp>(), scenes().activeName(); };
        stage.open(R"([{"name": "imp", "Imp": {"when": "destroy"}}])");
    }
    CHECK(Imp::living == 0);
    takeLogLines();
}

TEST_CASE("whoever waits for a task when the app closes is let go") {
    // The coroutine keeps its unnamed pointer until it is freed, so the use count tells how many
    // are still waiting.
    auto wait = [](std::shared_ptr<int>, auto task) -> Task<void> { co_await task; };
    const auto held = std::make_shared<int>();
    {
        // Holds the background job back until the count is taken. Declared before tasks, it also
        // outlives them.
        std::latch isCounted(1);
        Tasks tasks;
        wait(held, inBackground([&] { isCounted.wait(); }));
        wait(held, tasks.delay(-1));
        wait(held, tasks.delay(-1).then([](auto) {}));
        wait(held, firstOf(tasks.delay(-1), tasks.delay(5)));
        wait(held, wait(held, tasks.delay(5)));
        tasks.step(1);
        // One is held here, four by the first four waits, and two by the nested pair. A step of 1
        // ends none of the delays.
        CHECK(held.use_count() == 7);
        isCounted.count_down();
    }
    CHECK(held.use_count() == 1);
}
