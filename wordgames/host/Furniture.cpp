/*
 * Scales objects, either growing one from nothing or fitting a row to its box.
 */
#include "wordgames/host/Furniture.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Row.h"

namespace Kelvaro {

using namespace engine;

void popUp(SceneObject& object, float delay) {
    object.transform.setLocalScale({0, 0, 1});
    tween(object).delay(delay).scaleTo(1, 0.3f).ease(Ease::OutBack);
}

void shrinkToFit(SceneObject& row) {
    const Box& box = *row.get<Box>();
    // A box of 300 with 400 of content gives 0.75; the 1 keeps short rows from growing.
    const float scale = std::min(1.f, box.size.x / row.get<Row>()->contentSize(box).x);
    row.transform.setLocalScale({scale, scale, 1});
}

}  // namespace Kelvaro
