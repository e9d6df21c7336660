#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Service.h"
#include "engine/scene/DelayedCalls.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// The open scenes, and what happens to everything in them each frame.
class World : public Service<World> {
public:
    World();
    ~World();

    // Finding: active objects unless said otherwise, in the order of the tree, scene after scene.

    SceneObject* findByTag(std::string_view tag) const;
    std::vector<SceneObject*> findAllByTag(std::string_view tag) const;
    SceneObject* findByName(std::string_view name, bool inactiveToo = false) const;
    template <class T>
    T* find(bool inactiveToo = false) const;
    template <class T>
    std::vector<T*> findAll(bool inactiveToo = false) const;

    // Making and destroying.

    /// An object of its own in the active scene.
    SceneObject& add(std::string name);
    /// Takes what was built elsewhere into the tree, below `parent` or as a root of the active
    /// scene. The creation and enabled hooks of what is active run before this returns.
    SceneObject& adopt(std::unique_ptr<SceneObject> object, SceneObject* parent = nullptr);
    /// A copy beside the original or below `parent`, set as the original is now. References
    /// within the tree point at the copies.
    SceneObject& copy(SceneObject& original, SceneObject* parent = nullptr);
    /// At once no search finds it and it is nobody's child; its hooks run and references to it
    /// turn to none at the end of the frame.
    void destroy(SceneObject& object);
    void destroy(Component& component);
    /// From now on the object outlives its scene.
    void keep(SceneObject& object);

    // Scenes. Each is held together by a root without a place in paths.

    SceneObject& openScene(std::unique_ptr<SceneObject> root);
    /// Between two frames, never from a hook: all of it is gone when this returns.
    void closeScene(SceneObject& root);
    const std::vector<std::unique_ptr<SceneObject>>& scenes() const { return scenes_; }
    /// Where new objects go.
    SceneObject* activeScene = nullptr;

    // The steps of a frame, in this order.

    void beginFrame(double now);
    bool hasNew() const { return !toStart_.empty(); }
    void startNew();
    void fixedStep();
    void frameStep();
    void lateFrameStep();
    void sweep();
    void beforeDraw();
    void endOfFrame();

    /// Calls a hook such as `onAppFocus` on every running component.
    void tell(const std::function<void(Component&)>& hook);

    RoutineRunner routines;
    DelayedCalls calls;

private:
    friend class Component;
    friend class SceneObject;

    enum class Step { Fixed, Frame, LateFrame, BeforeDraw };
    static constexpr int stepCount = 4;

    /// Components that take part in one step, in the order of their class and then of being enabled.
    struct StepList {
        std::map<int, std::vector<Component*>> byOrder;  // none where one has left
        bool hasGaps = false;
    };

    template <class Matches>
    SceneObject* findFirst(bool inactiveToo, Matches&& matches) const;

    static bool mayLive(const Component& component);
    void activate(SceneObject& tree);
    void activate(Component& component);
    void create(Component& component);
    void deactivate(SceneObject& tree);
    void enable(Component& component);
    void disable(Component& component);
    /// Calls `call(list, components)` for each step in which it takes part.
    template <class Call>
    void eachStepOf(const Component& component, Call&& call);
    void join(Component& component);
    void leave(Component& component);
    void step(Step step, void (Component::*hook)());
    void release(SceneObject& tree);
    void release(Component& component);

    std::vector<std::unique_ptr<SceneObject>> scenes_;  // the last one holds what is kept
    std::array<StepList, stepCount> steps_;
    std::vector<Ref<Component>> toStart_;
    std::vector<std::unique_ptr<SceneObject>> doomedObjects_;
    std::vector<Ref<Component>> doomedComponents_;
};

inline World& world() { return World::current(); }

template <class T>
T* World::find(bool inactiveToo) const {
    for (auto& scene : scenes_)
        if (T* found = scene->getBelow<T>(inactiveToo)) return found;
    return nullptr;
}

template <class T>
std::vector<T*> World::findAll(bool inactiveToo) const {
    std::vector<T*> found;
    for (auto& scene : scenes_) {
        auto more = scene->getAll<T>(inactiveToo);
        found.insert(found.end(), more.begin(), more.end());
    }
    return found;
}

}  // namespace engine
