#include "engine/graphics/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/Graphics.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Camera);

float Camera::aspect() const {
    const Vec2 screen = graphics().screenSize();
    return screen.x / screen.y;
}

Mat4 Camera::viewProjection() const {
    constexpr float depth = 10000;
    const Vec2 half = visibleSize() * 0.5f;
    const Mat4 view = glm::inverse(glm::translate(Mat4(1), transform().position()) *
                                   glm::mat4_cast(transform().rotation()));
    return glm::ortho(-half.x, half.x, -half.y, half.y, -depth, depth) * view;
}

Vec3 Camera::toWorld(Vec2 screen, float worldZ) const {
    const Vec2 offset = (screen / graphics().screenSize() - 0.5f) * visibleSize();
    const Vec3 point = transform().position() + transform().rotation() * Vec3(offset, 0);
    return {point.x, point.y, worldZ};
}

Vec2 Camera::toScreen(Vec3 worldPoint) const {
    const glm::vec4 clip = viewProjection() * glm::vec4(worldPoint, 1);
    return (Vec2(clip) * 0.5f + 0.5f) * graphics().screenSize();
}

}  // namespace engine
