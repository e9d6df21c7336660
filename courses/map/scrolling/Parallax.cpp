/*
 * Moves layers by a part of the way that the map's content has gone since the last frame. The
 * content either broadcasts its change to the layers below it, or is watched by a layer itself, in
 * world space. Both ways measure from the position taken in onStart.
 */
#include "courses/map/scrolling/Parallax.h"

#include <utility>

namespace Kelvaro {

using namespace engine;

REGISTER(parallaxParentScript);
REGISTER(ParallaxScript);
REGISTER(ParalaxScrollContainerMovement);

void parallaxParentScript::onFrame() {
    const Vec2 now = transform().localPosition(), moved = now - std::exchange(lastContentPosition, now);
    if (moved != Vec2(0)) object().broadcast("ScrollRectValueChange", toValue(moved));
}

void ParallaxScript::ScrollRectValueChange(Vec2 changeValue) {
    // Only the vertical way counts, for both axes: a change of 20 with strengths 3 and 1 shifts
    // the layer by 0.6 sideways and 0.2 upright.
    const Vec3 shift = Vec3(parallaxStrengthX, parallaxStrengthY, 0) * (changeValue.y * 0.01f);
    transform().setLocalPosition(transform().localPosition() + shift);
}

void ParalaxScrollContainerMovement::onFrame() {
    const Vec3 now = contentContainer->transform.position(), moved = now - std::exchange(lastpos, now);
    if (moved != Vec3(0)) transform().setPosition(transform().position() + moved * parallaxRatio);
}

}  // namespace Kelvaro
