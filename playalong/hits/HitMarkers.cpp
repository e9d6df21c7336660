/*
 * Moves a marker up and sideways, and destroys another when its time is up. The place is reckoned
 * from the start, not from the last frame, so the frame rate doesn't change the path.
 */
#include "playalong/hits/HitMarkers.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace Kelvaro::Notation {

REGISTER(HitTransformScript);
REGISTER(NotationHitBadNote);

void HitTransformScript::onStart() {
    _startPosition = transform().position();
    startTime = engine::Time::now;
    onFrame();
}

void HitTransformScript::onFrame() {
    const double now = engine::Time::now;
    transform().setPosition(_startPosition +
                            Vec3(0.25 * std::sin(now + startTime), (now - startTime) * step, 0));
}

void NotationHitBadNote::Kill() { engine::world().destroy(object()); }

}  // namespace Kelvaro::Notation
