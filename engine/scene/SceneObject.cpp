/*
 * Keeps objects in a tree where a parent owns its children and each object caches whether it and
 * all above it are active. Moves go through detach and attach, which hand over ownership, tell the
 * transform and refresh the cached flags. setActive and setParent note the cached flag before the
 * change, and tellIfSwitched compares it afterwards and leaves the hooks to the world. Outside the
 * world the same calls only change data, so a whole tree can be built before it is adopted. Calls
 * that may run hooks or operations have their loops and order arranged so that these can change
 * the tree.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace engine {

REGISTER(SceneObject);

SceneObject::SceneObject(std::string objectName) : name(std::move(objectName)) {}
SceneObject::~SceneObject() = default;

std::unique_ptr<SceneObject> SceneObject::makeSceneRoot(std::string sceneName) {
    auto root = std::make_unique<SceneObject>(std::move(sceneName));
    root->isSceneRoot_ = true;
    return root;
}

void SceneObject::setActive(bool active) {
    if (isActive_ == active) return;
    isActive_ = active;
    // Has to be read before updateActiveInTree overwrites it, since the hooks depend on the
    // difference.
    const bool was = isActiveInTree_;
    updateActiveInTree();
    tellIfSwitched(was);
}

// An object switched on below an inactive parent stays inactive in its tree, so the two flags are
// equal and no hook runs.
void SceneObject::tellIfSwitched(bool wasActiveInTree) {
    if (!isInWorld_ || wasActiveInTree == isActiveInTree_) return;
    if (isActiveInTree_)
        world().activate(*this);
    else
        world().deactivate(*this);
}

// Works from the top down, because a child reads the flag its parent has just been given.
void SceneObject::updateActiveInTree() {
    isActiveInTree_ = isActive_ && (!parent_ || parent_->isActiveInTree_);
    for (auto& child : children_) child->updateActiveInTree();
}

SceneObject* SceneObject::parent() const { return parent_ && !parent_->isSceneRoot_ ? parent_ : nullptr; }

SceneObject* SceneObject::child(int index) const {
    return index >= 0 && index < childCount() ? children_[index].get() : nullptr;
}

// Takes one step and leaves the rest to the child: "panel/title" finds "panel", then asks it for
// "title". The first child of a matching name decides; if it has no "title", a second "panel" is
// not tried.
SceneObject* SceneObject::child(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (auto& child : children_)
        if (child->name == first)
            return slash == path.npos ? child.get() : child->child(path.substr(slash + 1));
    return nullptr;
}

void SceneObject::setParent(SceneObject* newParent, Keep keep) {
    if (isDoomed_) return;
    SceneObject* home = newParent;
    // Without a new parent this climbs to the topmost object, the one that holds the scene
    // together. An object with no parent finds none and stays as it is.
    if (!home)
        for (home = parent_; home && home->parent_;) home = home->parent_;
    if (!home || home == parent_) return;
    // isBelow counts the object itself, so making it its own parent is refused here too.
    if (home->isBelow(*this)) throw std::logic_error(path() + " can't be moved below itself");
    if (home->isDoomed()) return world().destroy(*this);

    // Read before the move, because world values depend on the parent.
    const Vec3 position = transform.position();
    const Quat rotation = transform.rotation();
    const Vec3 scale = transform.scale();
    const bool was = isActiveInTree_;
    // home is not the present parent here, so detach leaves its child count alone and the order in
    // which the two arguments are evaluated doesn't matter.
    home->attach(detach(), home->childCount());
    // Nothing has a place within what is scaled to nothing.
    const Vec3 homeScale = home->transform.scale();
    if (keep == Keep::WorldPlace && homeScale.x * homeScale.y * homeScale.z != 0) {
        transform.setPosition(position);
        transform.setRotation(rotation);
        // A world scale of 6 below a home of scale 2 becomes a local scale of 3.
        transform.setLocalScale(scale / homeScale);
    }
    // Comes last, so that hooks see the object in its final place.
    tellIfSwitched(was);
}

int SceneObject::siblingIndex() const {
    if (!parent_) return 0;
    auto& siblings = parent_->children_;
    auto place =
        std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == this; });
    return int(place - siblings.begin());
}

void SceneObject::setSiblingIndex(int index) {
    if (!parent_ || isDoomed_) return;
    SceneObject& home = *parent_;
    auto self = detach();
    // The index counts places without the object itself. Of three siblings two are left after
    // detach, so an index of 5 becomes 2, the end.
    home.attach(std::move(self), std::clamp(index, 0, home.childCount()));
}

bool SceneObject::isBelow(const SceneObject& ancestor) const {
    for (auto* object = this; object; object = object->parent_)
        if (object == &ancestor) return true;
    return false;
}

bool SceneObject::isDoomed() const { return isDoomed_ || (parent_ && parent_->isDoomed()); }

std::string SceneObject::path() const { return (parent() ? parent()->path() : std::string()) + "/" + name; }

SceneObject& SceneObject::addChild(std::string childName) {
    return adopt(std::make_unique<SceneObject>(std::move(childName)));
}

SceneObject& SceneObject::adopt(std::unique_ptr<SceneObject> child) {
    if (isInWorld_) return world().adopt(std::move(child), this);
    SceneObject& adopted = *child;
    attach(std::move(child), childCount());
    return adopted;
}

void SceneObject::clear() {
    while (!children_.empty()) world().destroy(*children_.front());
}

/// The parent stays known: whoever is being destroyed may still ask where it stood.
std::unique_ptr<SceneObject> SceneObject::detach() {
    auto& siblings = parent_->children_;
    auto place = siblings.begin() + siblingIndex();
    // Moved out first, so that erase removes an empty pointer and not the object.
    auto self = std::move(*place);
    siblings.erase(place);
    return self;
}

void SceneObject::attach(std::unique_ptr<SceneObject> child, int index) {
    // Must be set before updateActiveInTree, which reads the parent's flag. The index has to lie
    // between 0 and the child count.
    child->parent_ = this;
    child->transform.changed();
    child->updateActiveInTree();
    children_.insert(children_.begin() + index, std::move(child));
}

Component& SceneObject::add(const ClassInfo& componentClass) {
    auto made = componentClass.create ? componentClass.create() : nullptr;
    // Gives null both when nothing was made and when the class is no component. Until release the
    // first pointer still owns the object, so the throw frees it.
    auto* component = dynamic_cast<Component*>(made.get());
    if (!component) throw std::logic_error(componentClass.name + " is not a component");
    made.release();
    components_.emplace_back(component);
    component->object_ = this;
    component->class_ = &componentClass;
    // Its object and class are set by now, as hooks may ask for them.
    if (isActiveInTree()) world().activate(*component);
    return *component;
}

Component* SceneObject::get(std::string_view className) const {
    for (auto& component : components_)
        if (component->classInfo().name == className && !component->isDoomed()) return component.get();
    return nullptr;
}

void SceneObject::send(std::string_view operation, const Value& value) {
    // By index: an operation may add components.
    for (std::size_t i = 0; i < components_.size(); ++i) {
        // The size is read again each round, so components added by an operation get the call as
        // well.
        Component& component = *components_[i];
        if (auto* info = component.classInfo().operation(operation); info && !component.isDoomed())
            info->call(component, value);
    }
}

void SceneObject::broadcast(std::string_view operation, const Value& value) {
    // Collected before the first call, so operations can change the tree without disturbing the
    // walk. A target switched off by an earlier call still gets its own.
    std::vector<Ref<SceneObject>> targets;
    walk([&](SceneObject& object) {
        if (object.isActiveInTree()) targets.push_back(&object);
        return object.isActiveInTree();
    });
    for (auto& target : targets)
        if (target) target->send(operation, value);
}

}  // namespace engine
