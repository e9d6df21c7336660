/*
 * Holds small helpers for canvases: a ground colour, a half-filled box and a picture that can be
 * dragged. The drag creates its icon under the nearest canvas above, moves it with each event and
 * destroys it at the end. If the start finds no canvas or no image, there is no icon, and the
 * later steps move and destroy nothing.
 */
#include "spare/DebugCanvases.h"

#include "engine/core/Log.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace Kelvaro::Notation {

REGISTER(NotationSimpleCanvas);
REGISTER(NotationCanvasDebug);
REGISTER(NodeDrag);

void NotationSimpleCanvas::onFrame() {
    if (auto* drawn = get<engine::Drawable>()) drawn->color = backgroundColor;
}

void NotationCanvasDebug::draw(engine::Painter& painter) {
    const auto [corner, size] = area();
    // A box 100 high whose corner is at y = -50 is filled from 0 to 50.
    painter.picture(nullptr, transform().matrix(), {corner + Vec2(0, size.y / 2), {size.x, size.y / 2}},
                    {.color = shownColor()});
}

void NodeDrag::onBeginDrag(engine::PointerEvent& event) {
    engine::logInfo("OnBeginDrag");
    const auto* canvas = object().getAbove<engine::Canvas>();
    const auto* own = get<engine::Image>();
    if (!canvas || !own) return;
    icon_ = &canvas->object().addChild("icon");
    icon_->add<engine::Box>();
    engine::Image& copy = icon_->add<engine::Image>();
    copy.picture = own->picture;
    // The icon lies under the pointer and would otherwise be hit itself, in place of what is below
    // it.
    copy.takesHits = false;
    copy.takePictureSize();
    plane_ = dragOnSurfaces ? &object() : &canvas->object();
    // Places the icon at once, without waiting for the pointer to move again.
    onDrag(event);
}

void NodeDrag::onDrag(engine::PointerEvent& event) {
    // Over a target without a box, or over none, the last plane stays in use.
    if (dragOnSurfaces && event.target && event.target->get<engine::Box>()) plane_ = event.target;
    if (icon_ && plane_) icon_->transform.setPosition(event.pointOn(plane_->transform));
}

void NodeDrag::onEndDrag(engine::PointerEvent&) {
    if (icon_) engine::world().destroy(*icon_);
}

}  // namespace Kelvaro::Notation
