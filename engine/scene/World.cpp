/*
 * Owns the open scenes and leads their components from creation through enabling, start and the
 * steps of each frame to their end. Activating a tree collects its components first and then runs
 * their hooks; enabling enters a component in the step lists and, before its first start, in the
 * queue for startNew(). Destroying only marks and queues, and sweep() later runs the last hooks
 * and frees the memory. Hooks may change the world while it is being walked, so state flags are
 * set before the hook they belong to is called.
 */
#include "engine/scene/World.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/scene/Guarded.h"

namespace engine {

namespace {

// Knows the copy of each original, so that references within a copied tree move to the copies
// while those to anything outside stay as they are.
class TreeCopier : public Copier {
public:
    void pair(Object& original, Object& copy) { copies_[&original] = &copy; }
    Object* copyOf(Object* original) override {
        auto found = copies_.find(original);
        return found == copies_.end() ? original : found->second;
    }

private:
    std::unordered_map<Object*, Object*> copies_;
};

}  // namespace

// The scene made here stays last in the list and takes what is kept. It is also the active one
// until another is opened.
World::World() {
    scenes_.push_back(SceneObject::makeSceneRoot(""));
    scenes_.back()->isInWorld_ = true;
    activeScene = scenes_.back().get();
}

World::~World() {
    while (!scenes_.empty()) closeScene(*scenes_.front());
}

// Finding

template <class Matches>
SceneObject* World::findFirst(bool inactiveToo, Matches&& matches) const {
    // Once this is set, later visits return at once, so the first match in tree order stays.
    SceneObject* found = nullptr;
    for (auto& scene : scenes_)
        scene->walk([&](SceneObject& object) {
            if (found || (!inactiveToo && !object.isActiveInTree())) return false;
            if (matches(object)) found = &object;
            return !found;
        });
    return found;
}

SceneObject* World::findByTag(std::string_view tag) const {
    return findFirst(false, [&](SceneObject& object) { return object.tag == tag; });
}

std::vector<SceneObject*> World::findAllByTag(std::string_view tag) const {
    std::vector<SceneObject*> found;
    for (auto& scene : scenes_)
        scene->walk([&](SceneObject& object) {
            if (!object.isActiveInTree()) return false;
            if (object.tag == tag) found.push_back(&object);
            return true;
        });
    return found;
}

SceneObject* World::findByName(std::string_view name, bool inactiveToo) const {
    return findFirst(inactiveToo,
                     [&](SceneObject& object) { return object.name == name && !object.isSceneRoot_; });
}

// Making and destroying

SceneObject& World::add(std::string name) { return adopt(std::make_unique<SceneObject>(std::move(name))); }

SceneObject& World::adopt(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    // Taken before the move below empties the pointer.
    SceneObject& adopted = *object;
    SceneObject& home = parent ? *parent : *activeScene;
    home.attach(std::move(object), home.childCount());
    // Below a parent that is not in the world yet no hooks run; they wait until a tree that holds
    // it is activated.
    if (home.isInWorld_) activate(adopted);
    return adopted;
}

// Works in two passes: first all objects and components are made and paired, then the fields are
// copied. A field may refer to something further down the tree, whose copy must exist by then.
// Hooks run only in adopt(), when the fields are complete.
SceneObject& World::copy(SceneObject& original, SceneObject* parent) {
    TreeCopier copier;
    std::vector<std::pair<Component*, Component*>> components;

    std::function<std::unique_ptr<SceneObject>(SceneObject&)> copyTree = [&](SceneObject& from) {
        auto to = std::make_unique<SceneObject>(from.name);
        to->tag = from.tag;
        to->isActive_ = from.isActive_;
        to->transform.setLocalPosition(from.transform.localPosition());
        to->transform.setLocalRotation(from.transform.localRotation());
        to->transform.setLocalScale(from.transform.localScale());
        copier.pair(from, *to);
        for (auto& component : from.components_) {
            // Left unpaired, so a copied reference to it still names the original.
            if (component->isDoomed_) continue;
            Component& twin = to->add(component->classInfo());
            twin.isEnabled_ = component->isEnabled_;
            copier.pair(*component, twin);
            components.emplace_back(component.get(), &twin);
        }
        for (auto& child : from.children_) to->attach(copyTree(*child), to->childCount());
        return to;
    };

    auto tree = copyTree(original);
    for (auto [from, to] : components)
        for (const FieldInfo& field : from->classInfo().fields())
            field.type->copy(field.in(*from), field.in(*to), copier);
    return adopt(std::move(tree), parent ? parent : original.parent_);
}

void World::destroy(SceneObject& object) {
    if (object.isDoomed_) return;
    object.isDoomed_ = true;
    // The queue now owns the object, which lives on until sweep() has run its hooks.
    doomedObjects_.push_back(object.detach());
}

// The component stays with its object until sweep(). The mark keeps it from being created, enabled
// or started, but one that is running still has its steps until then.
void World::destroy(Component& component) {
    if (component.isDoomed_) return;
    component.isDoomed_ = true;
    doomedComponents_.push_back(&component);
}

void World::keep(SceneObject& object) {
    if (object.isDoomed()) return;
    // The topmost ancestor moves with everything below it, as a child cannot outlive the tree that
    // owns it.
    SceneObject* top = &object;
    while (top->parent()) top = top->parent();
    SceneObject& kept = *scenes_.back();
    if (top->parent_ != &kept) kept.attach(top->detach(), kept.childCount());
}

// Scenes

SceneObject& World::openScene(std::unique_ptr<SceneObject> root) {
    // Goes in before the last scene, because keep() relies on that one staying at the back.
    SceneObject& scene = **scenes_.insert(scenes_.end() - 1, std::move(root));
    // Set before the hooks run, so that what they make lands in this scene.
    activeScene = &scene;
    activate(scene);
    return scene;
}

void World::closeScene(SceneObject& root) {
    auto place =
        std::find_if(scenes_.begin(), scenes_.end(), [&](auto& scene) { return scene.get() == &root; });
    if (place == scenes_.end()) return;
    root.isDoomed_ = true;
    // Out of the list before any hook runs, so searches no longer reach into this scene.
    doomedObjects_.push_back(std::move(*place));
    scenes_.erase(place);
    // Asked before sweep() frees the root. Until then activeScene still points to it.
    const bool wasActive = activeScene == &root;
    sweep();  // what last words still make belongs to this scene, and goes with it
    if (wasActive) activeScene = scenes_.empty() ? nullptr : scenes_.front().get();
}

// Being shown and hidden

void World::activate(SceneObject& tree) {
    // Held by reference, since a hook may destroy a component whose turn is still to come.
    std::vector<Ref<Component>> components;
    tree.walk([&](SceneObject& object) {
        object.isInWorld_ = true;
        // Inactive objects are marked as in the world too, and the walk goes on below them, but
        // their components wait until they are switched on.
        if (!object.isActiveInTree()) return true;
        object.activeSince_ = Time::realNow;
        for (auto& component : object.components_) components.push_back(component.get());
        return true;
    });
    // Hooks may switch off, destroy or make anything, so each is asked anew.
    for (auto& component : components)
        if (component) create(*component);
    // A second round, so that every onCreate of the tree has had its turn before the first
    // onEnable.
    for (auto& component : components)
        if (component) enable(*component);
}

void World::activate(Component& component) {
    create(component);
    enable(component);
}

/// On an active object, and neither was destroyed.
bool World::mayLive(const Component& component) {
    const SceneObject& object = component.object();
    return object.isActiveInTree() && !component.isDoomed_ && !object.isDoomed();
}

// Does not ask isEnabled_: a component that is switched off is created as well, and only enable()
// holds it back. The flag is set first, so a hook that leads back here does not create it twice.
void World::create(Component& component) {
    if (component.isCreated_ || !mayLive(component)) return;
    component.isCreated_ = true;
    guarded(component, "onCreate", [&] { component.onCreate(); });
}

void World::deactivate(SceneObject& tree) {
    std::vector<Ref<Component>> components;
    tree.walk([&](SceneObject& object) {
        for (auto& component : object.components_) components.push_back(component.get());
        return true;
    });
    for (auto& component : components) {
        // An earlier onDisable may have switched the tree on again; what is active by now keeps
        // running.
        if (!component || component->object().isActiveInTree()) continue;
        disable(*component);
        // After onDisable, so that routines begun in that hook end too. This also reaches
        // components that were not running.
        routines.stopAll(*component);
    }
}

void World::enable(Component& component) {
    if (component.isRunning_ || !component.isEnabled_ || !component.isCreated_ || !mayLive(component)) return;
    component.isRunning_ = true;
    join(component);
    // Switching off and on before the first frame queues a component twice; startNew() skips the
    // second entry because isStarted_ is set by then.
    if (!component.isStarted_) toStart_.push_back(&component);
    guarded(component, "onEnable", [&] { component.onEnable(); });
}

// Does nothing for a component that is not running, so callers need not ask first, and each
// onEnable is answered by at most one onDisable.
void World::disable(Component& component) {
    if (!component.isRunning_) return;
    component.isRunning_ = false;
    leave(component);
    guarded(component, "onDisable", [&] { component.onDisable(); });
}

template <class Call>
void World::eachStepOf(const Component& component, Call&& call) {
    const Hooks& hooks = component.classInfo().hooks;
    // In the order of Step, which is also that of the names in step(); a new step needs its place
    // in all three.
    const bool takesPart[stepCount] = {hooks.fixedStep, hooks.frame, hooks.lateFrame, hooks.beforeDraw};
    for (int step = 0; step < stepCount; ++step)
        if (takesPart[step]) call(steps_[step], steps_[step].byOrder[component.classInfo().order]);
}

void World::join(Component& component) {
    eachStepOf(component, [&](StepList&, auto& components) { components.push_back(&component); });
}

void World::leave(Component& component) {
    eachStepOf(component, [&](StepList& step, auto& components) {
        // Emptied rather than erased, because step() may be walking this list. If the first of
        // three left during its own turn, erasing would move the second to index 0, and index 1
        // would already be the third.
        std::replace(components.begin(), components.end(), &component, static_cast<Component*>(nullptr));
        step.hasGaps = true;
    });
}

// The steps of a frame

void World::beginFrame(double now) {
    routines.beginFrame(now);
    calls.beginFrame(now);
}

void World::startNew() {
    // An onStart may make more components. They go into the emptied queue, not the batch being
    // walked, and start in the next round, before this returns.
    while (!toStart_.empty()) {
        auto batch = std::exchange(toStart_, {});
        // A stable sort keeps components of the same order in the sequence in which they were
        // enabled. References that have turned to none count as order 0 and are skipped below.
        std::stable_sort(batch.begin(), batch.end(), [](auto& a, auto& b) {
            return (a ? a->classInfo().order : 0) < (b ? b->classInfo().order : 0);
        });
        for (auto& component : batch) {
            // One that is switched off again before its first frame starts when it comes back.
            if (!component || component->isStarted_ || !component->isRunning_ || !mayLive(*component))
                continue;
            component->isStarted_ = true;
            guarded(*component, "onStart", [&] { component->onStart(); });
        }
    }
}

void World::step(Step step, void (Component::*hook)()) {
    static constexpr const char* names[stepCount] = {"onFixedStep", "onFrame", "onLateFrame", "onBeforeDraw"};
    StepList& list = steps_[int(step)];
    // Reset before any hook runs, so that gaps made during this step are noted for the next one.
    const bool hadGaps = std::exchange(list.hasGaps, false);
    for (auto& [order, components] : list.byOrder) {
        if (hadGaps) std::erase(components, nullptr);
        // Whoever joins now has its first turn in the next frame.
        const std::size_t count = components.size();
        // Goes by index, as a hook that enables a component may grow the list and move its
        // storage.
        for (std::size_t i = 0; i < count; ++i) {
            Component* component = components[i];
            // Empty if it has left since the step began; not started if it was enabled after
            // startNew() last ran.
            if (component && component->isStarted_)
                guarded(*component, names[int(step)], [&] { (component->*hook)(); });
        }
    }
}

void World::fixedStep() {
    step(Step::Fixed, &Component::onFixedStep);
    routines.fixedStep();
}

void World::frameStep() {
    step(Step::Frame, &Component::onFrame);
    routines.frameStep();
    calls.step();
}

void World::lateFrameStep() { step(Step::LateFrame, &Component::onLateFrame); }
void World::beforeDraw() { step(Step::BeforeDraw, &Component::onBeforeDraw); }
void World::endOfFrame() { routines.endOfFrame(); }

void World::sweep() {
    // Everything is told before anything is gone, so that last words still find their parents.
    std::vector<std::unique_ptr<SceneObject>> graves;
    std::vector<Ref<Component>> components;
    // Last words may destroy more, so this goes on until both queues stay empty.
    while (!doomedObjects_.empty() || !doomedComponents_.empty()) {
        for (auto& component : std::exchange(doomedComponents_, {})) {
            if (!component) continue;
            // Disabled before it is released, so that onDisable comes before onDestroy.
            disable(*component);
            release(*component);
            components.push_back(component);
        }
        for (auto& object : std::exchange(doomedObjects_, {})) {
            release(*object);
            graves.push_back(std::move(object));
        }
    }
    // Components destroyed on their own are still owned by their objects and are freed here.
    // Objects among the graves still exist at this point and go when this returns.
    for (auto& component : components)
        if (component)
            std::erase_if(component->object().components_,
                          [&](auto& owned) { return owned.get() == component; });
}

void World::release(SceneObject& tree) {
    // Plain pointers will do: whatever a hook destroys is only queued, and sweep() frees nothing
    // before all have been told.
    std::vector<Component*> components;
    tree.walk([&](SceneObject& object) {
        object.isDoomed_ = true;  // too late now to move out
        for (auto& component : object.components_) components.push_back(component.get());
        return true;
    });
    // The whole tree is disabled before the first onDestroy, so that hook finds no component
    // collected here still running.
    for (Component* component : components) disable(*component);
    for (Component* component : components) release(*component);
}

void World::release(Component& component) {
    routines.stopAll(component);
    calls.cancel(component);
    // Only what was created hears onDestroy, and only once: a component destroyed together with
    // its object is released twice in one sweep, and the second time the flag is already false.
    if (std::exchange(component.isCreated_, false))
        guarded(component, "onDestroy", [&] { component.onDestroy(); });
}

void World::tell(const std::function<void(Component&)>& hook) {
    // The list is made before the first hook, so each component is asked again whether an earlier
    // hook has switched it off.
    for (Component* component : findAll<Component>())
        if (component->isActiveAndEnabled()) guarded(*component, "an app hook", [&] { hook(*component); });
}

}  // namespace engine
