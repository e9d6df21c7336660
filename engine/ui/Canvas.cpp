#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(Canvas);

void Canvas::layOut() {
    Box& box = object().getOrAdd<Box>();
    const Camera* camera = graphics().mainCamera();
    if (!isInWorld && camera) {
        const Vec2 visible = camera->visibleSize();
        const float unitsPerWorldUnit = std::max(referenceSize.x / visible.x, referenceSize.y / visible.y);
        const Vec3 place = camera->transform().position();
        transform().setPosition({place.x, place.y, transform().position().z});
        transform().setLocalScale(Vec3(1 / unitsPerWorldUnit));
        const Vec2 room = visible * unitsPerWorldUnit;
        box.place({-room * box.pivot, Vec2(0)});
        box.size = room;
    }
    box.layOut();
}

}  // namespace engine
