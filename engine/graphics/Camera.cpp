/*
 * Shows a flat view of the world, without perspective, on a share of the screen or in a texture of
 * its own. While enabled, a camera is listed with Graphics. The conversions build on each other:
 * screenArea gives the pixels, aspect their shape, visibleSize the world units, and
 * viewProjection, toWorld and toScreen use these, so that drawing and pointing agree.
 */
#include "engine/graphics/Camera.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/Graphics.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Camera);

void Camera::onEnable() { graphics().cameras_.push_back(this); }
void Camera::onDisable() { std::erase(graphics().cameras_, this); }

RenderTarget& Camera::target() {
    const int width = std::max(1, int(textureSize.x)), height = std::max(1, int(textureSize.y));
    if (!target_ || target_->width() != width || target_->height() != height) {
        target_ = std::make_unique<RenderTarget>(width, height);
        // The picture was made from the old target's texture, so it goes with it.
        picture_ = nullptr;
    }
    return *target_;
}

std::shared_ptr<Picture> Camera::picture() {
    // This comes first, since target() may discard picture_.
    const TexturePart texture = target().texture();
    if (!picture_) picture_ = Picture::fromTexture(texture, textureSize);
    return picture_;
}

void Camera::render() {
    if (drawsIntoPicture()) graphics().render(*this);
}

Bitmap Camera::read() { return target().read({{0, 0}, textureSize}); }

Rect Camera::screenArea() const {
    if (drawsIntoPicture()) return {{0, 0}, textureSize};
    const Vec2 screen = graphics().screenSize();
    // At least one pixel each way, so that aspect() doesn't divide by zero on a tiny screen.
    return {glm::round(viewport.min * screen), glm::max(glm::round(viewport.size * screen), Vec2(1))};
}

float Camera::aspect() const {
    const Vec2 pixels = screenArea().size;
    return pixels.x / pixels.y;
}

Vec2 Camera::visibleSize(float aspect) const {
    // With size 5, leastWidth 8 and aspect 0.5 the height is the larger of 10 and 16, which makes
    // the view 8 wide and 16 high.
    const float height = std::max(2 * size, leastWidth / aspect);
    return {height * aspect, height};
}

Mat4 Camera::viewProjection() const {
    constexpr float depth = 10000;
    const Vec2 half = visibleSize() * 0.5f;
    // Only position and rotation count; scaling the object doesn't zoom.
    const Mat4 view = glm::inverse(glm::translate(Mat4(1), transform().position()) *
                                   glm::mat4_cast(transform().rotation()));
    return glm::ortho(-half.x, half.x, -half.y, half.y, -depth, depth) * view;
}

Vec3 Camera::toWorld(Vec2 screen, float worldZ) const {
    const Rect area = screenArea();
    // In an area 800 pixels wide that starts at 0 and shows 16 units, pixel 600 gives 0.75 - 0.5 =
    // 0.25, so 4 units right of the centre.
    const Vec2 offset = ((screen - area.min) / area.size - 0.5f) * visibleSize();
    const Vec3 point = transform().position() + transform().rotation() * Vec3(offset, 0);
    return {point.x, point.y, worldZ};
}

Vec2 Camera::toScreen(Vec3 worldPoint) const {
    // An orthographic projection leaves w at 1, so no division is needed before -1 to 1 is mapped
    // onto the area.
    const glm::vec4 clip = viewProjection() * glm::vec4(worldPoint, 1);
    const Rect area = screenArea();
    return area.min + (Vec2(clip) * 0.5f + 0.5f) * area.size;
}

}  // namespace engine
