/*
 * Shows a key at a node and tweens it to its parent's centre while it grows and makes one full
 * turn.
 */
#include "courses/map/KeyFlight.h"

#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KeyFlight);

void KeyFlight::fly(const SceneObject& from, const std::shared_ptr<Picture>& picture, Color color) {
    constexpr float time = 0.9f;  // seconds
    if (picture) key->picture = picture;
    // A fully transparent colour counts as none.
    if (color.a > 0) key->color = color;
    object().show();
    // Placed by world position, so that the move to local zero starts at the node.
    flight->transform.setPosition(from.transform.position());
    flight->transform.setLocalScale({0.2f, 0.2f, 1});
    tween(*flight).moveToLocal({0, 0, 0}, time).ease(Ease::InOutCubic);
    tween(*flight).scaleTo(1, time).ease(Ease::InOutBack);
    tween(*key).rotateBy(-360, time).ease(Ease::InOutCubic);
}

}  // namespace Kelvaro
