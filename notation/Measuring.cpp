/*
 * Measures what scene objects show, converts boxes between world and local space, and scales
 * objects about a pivot. Both estimates of an object's size gather their parts through
 * `eachMeasured`, which decides what counts, and differ in how they treat lines. Lines are
 * measured by their points through `estimateLineRendererBounds`, other drawables by their own
 * world bounds. Nothing is cached, so each call sees the scene as it stands.
 */
#include "notation/Measuring.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/shapes/LineStrip.h"
#include "engine/input/Collider.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "shared/KelvaroExtensions.h"

namespace Kelvaro::Notation {
REGISTER(Unmeasured);
}

namespace Kelvaro::Notation::NotationHelper {

using namespace engine;

namespace {

template <class Visit>
void eachMeasured(const SceneObject& object, bool includeChildren, Visit&& visit) {
    object.walk([&](const SceneObject& part) {
        // Inactive parts are skipped, but the object that was asked about is measured even while
        // inactive.
        if (&part != &object && !part.isActive()) return false;
        // The exclusion by `INoNoteBounds` holds for the components of that one object; its
        // children are judged by themselves.
        for (const auto& component : part.components())
            if (component->classInfo().hooks.draws && component->isEnabled() && !part.get<INoNoteBounds>())
                visit(static_cast<const Drawable&>(*component));
        return includeChildren;
    });
}

const LineStrip* asLine(const Drawable& drawable) {
    // The type must match exactly: a class derived from `LineStrip` is measured like any other
    // drawable.
    return typeid(drawable) == typeid(LineStrip) ? static_cast<const LineStrip*>(&drawable) : nullptr;
}

}  // namespace

Bounds CombineBounds(Bounds box, const Bounds& added) {
    if (IsZeroBounds(box)) return added;
    box.enclose(added);
    return box;
}

Bounds Vector3Bounds(std::span<const Vec3> points) {
    if (points.empty()) return ZeroBounds();
    // Starting from the first point keeps the origin out of the box. Points at x 2 and 4 give a
    // centre of 3 and an extent of 1.
    Bounds box{points[0], Vec3(0)};
    for (const Vec3& point : points) box.enclose(point);
    return box;
}

Bounds estimateGameObjectBounds(const SceneObject& object, bool includeChildren) {
    Bounds shapes, lines;
    // A flag rather than a test of the size, so that a line without any extent still takes
    // precedence over the shapes.
    bool hasLines = false;
    eachMeasured(object, includeChildren, [&](const Drawable& drawable) {
        if (const LineStrip* line = asLine(drawable)) {
            KelvaroExtensions::EncapsulateBounds(lines, estimateLineRendererBounds(*line));
            hasLines = true;
        } else {
            KelvaroExtensions::EncapsulateBounds(shapes, drawable.worldBounds());
        }
    });
    return hasLines ? lines : shapes;
}

Bounds estimateGameObjectBoundsRecursive(const SceneObject& object) {
    Bounds box;
    eachMeasured(object, true, [&](const Drawable& drawable) {
        const LineStrip* line = asLine(drawable);
        KelvaroExtensions::EncapsulateBounds(
            box, line ? estimateLineRendererBounds(*line) : drawable.worldBounds());
    });
    return box;
}

Bounds estimateLineRendererBounds(const LineStrip& line) {
    const Bounds box = Vector3Bounds(line.points);
    return line.isInWorld ? box : line.transform().toWorld(box);
}

std::optional<Bounds> ColliderGameObjectBounds(const SceneObject& object) {
    const auto* collider = object.getBelow<BoxCollider>(/*inactiveToo=*/true);
    if (!collider) return std::nullopt;
    const Bounds box = collider->worldBounds();
    // A collider without size says nothing, so what is drawn on its object and below is measured
    // instead.
    return KelvaroExtensions::IsSizeZero(box) ? estimateGameObjectBounds(collider->object(), true) : box;
}

Bounds BoundsToLocalBounds(const Transform& space, const Bounds& box) {
    // A mirrored space can turn extents negative, so their signs are dropped.
    return {space.toLocal(box.center), glm::abs(space.vectorToLocal(box.extents))};
}

void SetBoxColliderLocalBounds(BoxCollider& collider, const Bounds& localBox) {
    collider.center = Vec2(localBox.center);
    collider.size = Vec2(localBox.size());
}

Vec2 CalculateSpriteRendererSizeFillingBounds(const SpriteRenderer& sprite, Vec3 worldSize) {
    return sprite.picture ? Vec2(sprite.transform().vectorToLocal(worldSize)) : Vec2(0);
}

Bounds RectTransformWorldBounds(const SceneObject* object) {
    const Box* box = object ? object->get<Box>() : nullptr;
    return box ? box->worldBounds() : ZeroBounds();
}

Canvas* GetRootCanvas(const SceneObject& object) {
    Canvas* root = nullptr;
    // The walk goes on to the top, and each canvas found replaces the one below it. Null means
    // there is none.
    for (const SceneObject* above = &object; above; above = above->parent())
        if (auto* canvas = above->get<Canvas>()) root = canvas;
    return root;
}

void SetGlobalScale(Transform& target, Vec3 worldScale) {
    const SceneObject* parent = target.object().parent();
    const Vec3 inherited = parent ? parent->transform.scale() : Vec3(1);
    // Dividing by the parent's scale cancels it: 3 in the world under a parent of 2 becomes 1.5
    // here. An axis that the parent flattens to 0 can't be corrected and gets 1.
    for (int axis = 0; axis < 3; ++axis)
        worldScale[axis] = inherited[axis] == 0 ? 1 : worldScale[axis] / inherited[axis];
    target.setLocalScale(worldScale);
}

void ScaleAroundLocal(Transform& target, Vec3 pivot, Vec3 newScale) {
    // The ratio of x moves the position on all axes, so old and new scale should have the same
    // proportions. With the pivot at 1, a position of 3 and a scale going from 2 to 4, the object
    // moves to 5. From a scale of 0 there is no ratio, and it stays.
    const float oldScale = target.localScale().x;
    if (oldScale != 0)
        target.setLocalPosition(pivot + (target.localPosition() - pivot) * (newScale.x / oldScale));
    target.setLocalScale(newScale);
}

void ScaleAroundWorld(Transform& target, Vec3 pivot, Vec3 newScale) {
    const SceneObject* parent = target.object().parent();
    // A local position is given in the parent's space, so the pivot is converted with the parent's
    // transform, not the target's. `newScale` remains a local scale.
    ScaleAroundLocal(target, parent ? parent->transform.toLocal(pivot) : pivot, newScale);
}

Vec3 Parabola(Vec3 start, Vec3 end, float height, float t) {
    // The factor 4 makes the rise reach exactly `height` at `t` 0.5, as 4 * 0.5 * 0.5 is 1. With a
    // height of 2, `t` 0.25 gives 1.5.
    return glm::mix(start, end, glm::clamp(t, 0.f, 1.f)) + Vec3(0, 4 * height * t * (1 - t), 0);
}

}  // namespace Kelvaro::Notation::NotationHelper
