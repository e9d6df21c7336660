#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Describe.h"
#include "engine/core/Object.h"
#include "engine/scene/Transform.h"

namespace engine {

class Component;
class World;

/// How a new parent takes an object: where it stood in the world, or where it stood in its parent.
enum class Keep { WorldPlace, LocalPlace };

/// A thing in a scene: a name, a tag, a place, components that make it do something, and children.
/// Children are kept in order; the order is what searches return and what canvases draw by.
class SceneObject final : public Object {
public:
    std::string name;
    std::string tag;
    Transform transform{*this};

    explicit SceneObject(std::string name = {});
    /// Holds a scene together; it is nobody's parent and has no place in paths.
    static std::unique_ptr<SceneObject> makeSceneRoot(std::string sceneName);
    ~SceneObject() override;

    // Shown or not.

    bool isActive() const { return isActive_; }
    /// Active, and every object above it as well.
    bool isActiveInTree() const { return isInWorld_ && isActiveInTree_; }
    /// Switching on runs creation and enabled hooks at once, before it returns; started hooks
    /// follow before the next frame.
    void setActive(bool active);
    /// Since when it is active in its tree, by `Time::realNow`.
    double activeSince() const { return activeSince_; }
    void show() { setActive(true); }
    void hide() { setActive(false); }
    void toggle() { setActive(!isActive_); }

    // The tree.

    SceneObject* parent() const;
    const std::vector<std::unique_ptr<SceneObject>>& children() const { return children_; }
    int childCount() const { return int(children_.size()); }
    /// None where there is no such child.
    SceneObject* child(int index) const;
    /// By path below this object, such as "panel/title".
    SceneObject* child(std::string_view path) const;
    /// None makes it a root of its scene. Below what was destroyed it is destroyed as well.
    void setParent(SceneObject* newParent, Keep keep = Keep::WorldPlace);
    int siblingIndex() const;
    void setSiblingIndex(int index);
    bool isBelow(const SceneObject& ancestor) const;
    /// It or something above it was destroyed, and is gone at the end of the frame.
    bool isDoomed() const;
    /// "/root/child", as errors and the player of journeys name it.
    std::string path() const;

    SceneObject& addChild(std::string childName);
    /// What is active of it is created and enabled before this returns, if this object is in the world.
    SceneObject& adopt(std::unique_ptr<SceneObject> child);
    /// Destroys its children.
    void clear();

    // Components.

    const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
    template <class T>
    T& add() {
        return static_cast<T&>(add(ClassInfo::of(typeid(T))));
    }
    Component& add(const ClassInfo& componentClass);
    template <class T>
    T* get() const;
    template <class T>
    T& getOrAdd() {
        T* found = get<T>();
        return found ? *found : add<T>();
    }
    Component* get(std::string_view className) const;
    /// The nearest one on this object or above it.
    template <class T>
    T* getAbove() const;
    /// On this object and below it, depth first.
    template <class T>
    std::vector<T*> getAll(bool inactiveToo = false) const;
    template <class T>
    T* getBelow(bool inactiveToo = false) const;

    /// Calls `visit` for this object and all below it, depth first; false from it skips what is below.
    template <class Visit>
    void walk(Visit&& visit) const;

    /// Calls the operation of that name on every component here that has one.
    void send(std::string_view operation, const Value& value = {});
    /// The same here and on every active object below.
    void broadcast(std::string_view operation, const Value& value = {});

    OPERATIONS(setActive, show, hide, toggle)

private:
    friend class Transform;
    friend class World;

    std::unique_ptr<SceneObject> detach();
    void attach(std::unique_ptr<SceneObject> child, int index);
    void updateActiveInTree();
    /// Has the hooks run that follow from being active now and not before, or the other way round.
    void tellIfSwitched(bool wasActiveInTree);

    SceneObject* parent_ = nullptr;  // also the root that holds a scene together
    std::vector<std::unique_ptr<SceneObject>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    bool isSceneRoot_ = false;
    bool isActive_ = true;
    bool isActiveInTree_ = true;
    bool isInWorld_ = false;  // hooks run from the moment it is
    bool isDoomed_ = false;
    double activeSince_ = 0;
};

}  // namespace engine

#include "engine/scene/Component.h"

namespace engine {

template <class T>
T* SceneObject::get() const {
    for (auto& owned : components_) {
        Component* component = owned.get();
        T* found = nullptr;
        // Much quicker, and layouts ask for boxes all the time.
        if constexpr (std::is_final_v<T>)
            found = typeid(*component) == typeid(T) ? static_cast<T*>(component) : nullptr;
        else
            found = dynamic_cast<T*>(component);
        if (found && !component->isDoomed()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::getAbove() const {
    for (auto* object = this; object; object = object->parent())
        if (T* found = object->get<T>()) return found;
    return nullptr;
}

template <class Visit>
void SceneObject::walk(Visit&& visit) const {
    // By index: a visitor may add children.
    if (!visit(const_cast<SceneObject&>(*this))) return;
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->walk(visit);
}

template <class T>
std::vector<T*> SceneObject::getAll(bool inactiveToo) const {
    std::vector<T*> found;
    walk([&](SceneObject& object) {
        if (!inactiveToo && !object.isActiveInTree()) return false;
        for (auto& component : object.components())
            if (auto* match = dynamic_cast<T*>(component.get()); match && !component->isDoomed())
                found.push_back(match);
        return true;
    });
    return found;
}

template <class T>
T* SceneObject::getBelow(bool inactiveToo) const {
    T* found = nullptr;
    walk([&](SceneObject& object) {
        if (found || (!inactiveToo && !object.isActiveInTree())) return false;
        found = object.get<T>();
        return !found;
    });
    return found;
}

}  // namespace engine
