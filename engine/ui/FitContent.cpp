/*
 * Once the boxes below are placed, sizes a box to its layout group or, without one, its graphic,
 * on the axes that are switched on.
 */
#include "engine/ui/FitContent.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutGroup.h"

namespace engine {

REGISTER(FitContent);

bool FitContent::fit(Box& own) {
    const Vec2 now = own.area().size;
    Vec2 content = now;
    if (auto* group = get<LayoutGroup>())
        content = group->contentSize(own);
    else if (const auto* graphic = get<Graphic>())
        content = graphic->preferredSize(fitsWidth ? 0 : now.x);
    content = glm::max(content, leastSize);
    const Vec2 wanted(fitsWidth ? content.x : now.x, fitsHeight ? content.y : now.y);
    constexpr float tolerance = 0.01f;
    // True makes those above arrange themselves anew, so a tiny difference counts as none.
    if (glm::distance(wanted, now) < tolerance) return false;
    own.setSize(wanted);
    return true;
}

}  // namespace engine
