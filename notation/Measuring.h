#pragma once

#include <array>
#include <optional>
#include <span>

#include "notation/Types.h"

namespace engine {
class BoxCollider;
class Canvas;
class LineStrip;
class SpriteRenderer;
}  // namespace engine

namespace Kelvaro::Notation {

/// What an object with such a component shows never counts towards the size of its note.
class INoNoteBounds {
public:
    virtual ~INoNoteBounds() = default;
};

class Unmeasured final : public engine::Component, public INoNoteBounds {};

}  // namespace Kelvaro::Notation

// Boxes are in the world, unless their name says otherwise.
namespace Kelvaro::Notation::NotationHelper {

inline Bounds ZeroBounds() { return {}; }
inline bool IsZeroBounds(const Bounds& box) { return glm::dot(box.size(), box.size()) < 1e-10f; }
/// A first box without size counts as none.
Bounds CombineBounds(Bounds box, const Bounds& added);
Bounds Vector3Bounds(std::span<const Vec3> points);

/// What has lines is measured by them alone, without their width: a staff by its five.
Bounds estimateGameObjectBounds(const SceneObject& object, bool includeChildren);
/// Around all that is drawn, lines or not.
Bounds estimateGameObjectBoundsRecursive(const SceneObject& object);
Bounds estimateLineRendererBounds(const engine::LineStrip& line);
/// Of the first collider on the object or below it; for a note that is its head.
std::optional<Bounds> ColliderGameObjectBounds(const SceneObject& object);

Bounds BoundsToLocalBounds(const engine::Transform& space, const Bounds& box);
void SetBoxColliderLocalBounds(engine::BoxCollider& collider, const Bounds& localBox);
/// The `size` that makes a sliced sprite so large in the world; zero for one without a picture.
Vec2 CalculateSpriteRendererSizeFillingBounds(const engine::SpriteRenderer& sprite, Vec3 worldSize);

/// Of an object's box on a canvas; zero where it has none.
Bounds RectTransformWorldBounds(const SceneObject* object);
engine::Canvas* GetRootCanvas(const SceneObject& object);

void SetGlobalScale(engine::Transform& target, Vec3 worldScale);
// Both set a new local scale, and move the object so that the pivot stays where it is.
void ScaleAroundLocal(engine::Transform& target, Vec3 pivot, Vec3 newScale);
void ScaleAroundWorld(engine::Transform& target, Vec3 pivot, Vec3 newScale);

/// A point of a throw from `start` to `end` that rises by `height` on its way.
Vec3 Parabola(Vec3 start, Vec3 end, float height, float t);

}  // namespace Kelvaro::Notation::NotationHelper
