/*
 * Finds what a point of the screen meets. hitTest() asks the canvases from the topmost down, each
 * with a CanvasSearch of its own, and turns to the colliders seen by the main camera when no
 * canvas has an answer. A search follows the line of sight through the tree against the drawing
 * order and stops at the first graphic it meets. On its way it notes one near miss, which
 * topmost() weighs against that graphic.
 */
#include "engine/input/HitTest.h"

#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Mask.h"
#include "engine/input/Colliders.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"

namespace engine {

namespace {

/// Looks for the topmost graphic under one point of the screen, from the last drawn to the first.
class CanvasSearch {
public:
    CanvasSearch(const Camera& camera, Vec2 screen, const HitOptions& options)
        : from_(camera.toWorld(screen)),
          along_(camera.transform().rotation() * Vec3(0, 0, 1)),
          pixelsPerUnit_(camera.screenArea().size.y / camera.visibleSize().y),
          options_(options) {}

    /// Nested canvases have their own turn.
    SceneObject* topmost(const SceneObject& top) {
        // The search has to run first, as it sets `nearMiss_`. A finger just beside a small button
        // may meet the panel behind it; the button wins unless the panel itself leads to a tap.
        SceneObject* exact = search(top);
        return nearMiss_ && !leadsToTap(exact) ? nearMiss_ : exact;
    }

private:
    SceneObject* search(const SceneObject& object) {
        if (!object.isActiveInTree() || &object == options_.except) return nullptr;
        const Mask* mask = object.get<Mask>();
        // A mask hides what is below its object, not the object's own graphic, which is still
        // tried further down.
        const bool showsChildren = !mask || !mask->isEnabled() || mask->shows(from_);
        // Children come before the object's own graphics because they are drawn over them.
        if (SceneObject* found = showsChildren ? searchBelow(object) : nullptr) return found;
        for (auto& component : object.components())
            if (auto* graphic = dynamic_cast<Graphic*>(component.get());
                graphic && graphic->takesHits && graphic->isActiveAndEnabled() &&
                graphic->box().takesHits() && meets(*graphic))
                return &graphic->object();
        return nullptr;
    }

    SceneObject* searchBelow(const SceneObject& object) {
        auto& children = object.children();
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if ((*child)->get<Canvas>()) continue;
            if (SceneObject* found = search(**child)) return found;
        }
        return nullptr;
    }

    bool meets(Graphic& graphic) {
        const Mat4 toLocal = glm::inverse(graphic.transform().matrix());
        // The direction gets a 0 as its fourth part so that the matrix doesn't shift it.
        const Vec3 from = Vec3(toLocal * glm::vec4(from_, 1)), along = Vec3(toLocal * glm::vec4(along_, 0));
        // Where the line crosses the graphic's plane, z = 0: from (0, 0, -10) along (0.5, 0, 1) it
        // is (5, 0). A line parallel to the plane has no such point, so its start serves.
        const Vec2 point = along.z == 0 ? Vec2(from) : Vec2(from - along * (from.z / along.z));
        const Rect area = graphic.area();
        if (area.contains(point)) return true;
        // The first near miss stays, which is the topmost one, since the search runs from the top
        // down.
        if (options_.reach > 0 && !nearMiss_ && canBeTapped(graphic.object())) {
            const Vec2 unitPixels = glm::abs(Vec2(graphic.transform().scale())) * pixelsPerUnit_;
            const Vec2 fromCenter = glm::abs(point - area.center()) * unitPixels;
            // Each axis for itself: with a reach of 20, something 16 pixels wide and 60 high is
            // met up to 20 pixels sideways and 30 up or down from its middle.
            if (fromCenter.x <= std::max(options_.reach, area.size.x * unitPixels.x / 2) &&
                fromCenter.y <= std::max(options_.reach, area.size.y * unitPixels.y / 2))
                nearMiss_ = &graphic.object();
        }
        return false;
    }

    static bool canBeTapped(const SceneObject& object) {
        for (auto& component : object.components())
            if (component->classInfo().hooks.click && component->isActiveAndEnabled()) return true;
        return false;
    }

    /// Also the picture or the text on a button does.
    static bool leadsToTap(const SceneObject* object) {
        return object && (canBeTapped(*object) || leadsToTap(object->parent()));
    }

    const Vec3 from_, along_;  // the line of sight through the point
    const float pixelsPerUnit_;
    const HitOptions& options_;
    SceneObject* nearMiss_ = nullptr;
};

}  // namespace

Hit hitTest(Vec2 screen, const HitOptions& options) {
    for (Canvas* canvas : canvases().topmostFirst()) {
        Camera* camera = canvas->shownBy();
        if (!camera) continue;
        // Made anew for each canvas, so a near miss on an upper canvas comes before an exact hit
        // on a lower one.
        CanvasSearch search(*camera, screen, options);
        if (SceneObject* found = search.topmost(canvas->object())) return {found, camera, true};
    }
    Camera* camera = graphics().mainCamera();
    if (!camera) return {};
    for (BoxCollider* collider : colliders().at(Vec2(camera->toWorld(screen))))
        if (!options.except || !collider->object().isBelow(*options.except))
            return {&collider->object(), camera, false};
    // The camera is given even when nothing was hit; without a main camera the whole result is
    // empty.
    return {nullptr, camera, false};
}

}  // namespace engine
