#include "engine/ui/Box.h"

#include "engine/input/PointerEvent.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

REGISTER(Box);

namespace {

template <class Call>
void eachLayout(const SceneObject& object, Call&& call) {
    for (auto& component : object.components())
        if (component->classInfo().hooks.arranges && component->isEnabled() && !component->isDoomed())
            call(static_cast<Layout&>(*component));
}

/// It shows or arranges something in one. Every object on a canvas is asked in each frame, so the hooks spare
/// most of them the search through the classes above.
bool needsBox(const std::unique_ptr<Component>& component) {
    const Hooks& hooks = component->classInfo().hooks;
    return (hooks.arranges || (hooks.draws && dynamic_cast<const Graphic*>(component.get()))) &&
           !component->isDoomed();
}

}  // namespace

std::array<Vec3, 4> Box::worldCorners() const {
    const Vec2 low = area_.min, high = area_.max();
    return {transform().toWorld(Vec3(low, 0)), transform().toWorld({low.x, high.y, 0}),
            transform().toWorld(Vec3(high, 0)), transform().toWorld({high.x, low.y, 0})};
}

Bounds Box::worldBounds() const { return transform().toWorld(Bounds::of(area_)); }

Vec2 Box::toLocal(Vec2 screen, const Camera& camera) const {
    return Vec2(transform().toLocal(pointOnPlane(camera, screen, transform())));
}

void Box::setSize(Vec2 newSize) {
    size = newSize - stretched_;
    area_ = {-pivot * newSize, newSize};
}

void Box::placeAt(const Rect& place, const Rect& parentArea) {
    anchorMin = anchorMax = Vec2(0.5f);
    size = place.size;
    position = place.min + pivot * place.size - parentArea.center();
    // Wherever it was moved to before doesn't count any more.
    placedAt = Vec2(transform().localPosition());
}

void Box::place(const Rect& parentArea) {
    const Vec2 low = parentArea.min + parentArea.size * anchorMin;
    const Vec2 high = parentArea.min + parentArea.size * anchorMax;
    stretched_ = high - low;
    const Vec2 full = glm::max(stretched_ + size, Vec2(0));
    area_ = {-pivot * full, full};
    followTransform(glm::mix(low, high, pivot));
    const Vec3 local = transform().localPosition();
    placedAt = glm::mix(low, high, pivot) + position;
    if (Vec2(local) != placedAt) transform().setLocalPosition(Vec3(placedAt, local.z));
}

/// Someone has moved the object since, or given it to another parent and kept it where it was.
void Box::followTransform(Vec2 anchor) {
    const int parent = object().parent() ? object().parent()->id() : 0;
    const int before = std::exchange(placedIn_, parent);
    const Vec2 local = transform().localPosition();
    position = before == 0 || before == parent ? position + (local - placedAt) : local - anchor;
}

Box* Box::of(SceneObject& object) {
    if (Box* box = object.get<Box>()) return box;
    if (std::ranges::any_of(object.components(), needsBox) || object.get<CanvasGroup>())
        return &object.add<Box>();
    if (!object.get<Canvas>()) return nullptr;
    // A canvas on another one covers the place where it stands.
    Box& box = object.add<Box>();
    box.anchorMin = Vec2(0), box.anchorMax = Vec2(1), box.size = Vec2(0);
    return &box;
}

void Box::join(const Above& above) {
    above_ = above;
    const CanvasGroup* group = object().get<CanvasGroup>();
    if (!group || !group->isEnabled()) return;
    if (group->ignoresGroupsAbove) above_ = {};
    above_.alpha *= group->alpha;
    above_.isInteractable &= group->interactable;
    above_.takesHits &= group->takesHits;
}

void Box::layOut() {
    const SceneObject* parent = object().parent();
    const Box* outer = parent ? parent->getAbove<Box>() : nullptr;
    join(outer ? outer->above_ : Above());
    // What fits itself to its content changes the room of others, up to the top.
    constexpr int mostPasses = 5;
    for (int pass = 0; pass < mostPasses && layOutBelow(); ++pass) {
    }
}

/// True where something has changed its size by what is in it.
bool Box::layOutBelow() {
    bool hasChanged = false;
    eachLayout(object(), [&](Layout& layout) { layout.arrange(*this); });
    for (auto& child : object().children()) hasChanged |= layOut(*child, area_, above_);
    eachLayout(object(), [&](Layout& layout) { hasChanged |= layout.fit(*this); });
    return hasChanged;
}

bool Box::layOut(SceneObject& object, const Rect& parentArea, const Above& above) {
    if (!object.isActive()) return false;
    Box* box = of(object);
    if (!box) {
        bool hasChanged = false;
        for (auto& child : object.children()) hasChanged |= layOut(*child, Rect(), above);
        return hasChanged;
    }
    box->join(above);
    eachLayout(object, [&](Layout& layout) { layout.shape(*box, parentArea); });
    box->place(parentArea);
    return box->layOutBelow();
}

}  // namespace engine
