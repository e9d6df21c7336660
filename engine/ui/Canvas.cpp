/*
 * Enters each canvas in the shared list while it is enabled, and fits an outermost one to its
 * camera before its boxes are laid out. A nested one returns at once, as the layout of the canvas
 * around it reaches it.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvases.h"

namespace engine {

REGISTER(Canvas);

void Canvas::onEnable() { canvases().shown_.push_back(this); }
void Canvas::onDisable() { std::erase(canvases().shown_, this); }

Camera* Canvas::shownBy() const { return camera ? camera.get() : graphics().mainCamera(); }
bool Canvas::isNested() const { return object().parent() && object().parent()->getAbove<Canvas>(); }

void Canvas::layOut() {
    if (isNested()) return;
    Box& box = object().getOrAdd<Box>();
    const Camera* view = shownBy();
    if (!isInWorld && view) {
        const Vec2 visible = view->visibleSize();
        const bool isTurned = turnsWithScreen && visible.y > visible.x;
        const Vec2 least = isTurned ? Vec2(referenceSize.y, referenceSize.x) : referenceSize;
        // The larger ratio wins, so neither side falls below the reference: 1920 x 1080 in a view
        // of 20 x 10 gives max(96, 108) = 108 and a box of 2160 x 1080.
        const float unitsPerWorldUnit = std::max(least.x / visible.x, least.y / visible.y);
        const Vec3 place = view->transform().position();
        transform().setPosition({place.x, place.y, transform().position().z});
        transform().setLocalScale(Vec3(1 / unitsPerWorldUnit));
        box.setSize(visible * unitsPerWorldUnit);
    } else {
        box.setSize(box.size);
    }
    box.layOut();
}

}  // namespace engine
