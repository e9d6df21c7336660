/*
 * Lays a box from one object to another, or to a free point, by setting its position, angle and
 * length anew in each late frame.
 */
#include "wordgames/spelling/modes/ConnectLine.h"

#include <cmath>

#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ConnectLine);

void ConnectLine::onLateFrame() {
    const Vec3 start = from->transform.position();
    // Taken in the parent's space, where angle and size apply: (3, 4) gives a length of 5 and
    // about 53 degrees.
    const Vec3 way =
        object().parent()->transform.vectorToLocal((to ? to->transform.position() : end) - start);
    transform().setPosition(start);
    transform().setLocalAngle(glm::degrees(std::atan2(way.y, way.x)));
    get<Box>()->size.x = glm::length(Vec2(way));
}

}  // namespace Kelvaro
