/*
 * Owns a framebuffer whose colour goes into a shared texture, and copies rectangles of it back
 * into a Bitmap with the top row first.
 */
#include "engine/graphics/RenderTarget.h"

#include <GLES3/gl3.h>

#include <algorithm>

namespace engine {

RenderTarget::RenderTarget(int width, int height) : texture_(std::make_shared<Texture>(width, height)) {
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    // The new framebuffer stays bound afterwards, as it does after a read that isn't empty.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->id(), 0);
}

RenderTarget::~RenderTarget() { glDeleteFramebuffers(1, &framebuffer_); }

Bitmap RenderTarget::read(const Rect& area) const {
    const Vec2 limit{width(), height()};
    const Vec2 low = glm::clamp(glm::floor(area.min + 0.5f), Vec2(0), limit);
    // Edges round to whole pixels: 1.4 to 3.6 becomes 1 to 4. Clamping to `low` keeps the size
    // from going below zero.
    const Vec2 high = glm::clamp(glm::floor(area.max() + 0.5f), low, limit);
    Bitmap upsideDown(int(high.x - low.x), int(high.y - low.y)), picture(upsideDown.width, upsideDown.height);
    if (picture.isEmpty()) return picture;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glReadPixels(GLint(low.x), GLint(low.y), picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                 upsideDown.pixels.data());
    for (int y = 0; y < picture.height; ++y)
        std::copy_n(upsideDown.at(0, picture.height - 1 - y), std::size_t(picture.width) * 4,
                    picture.at(0, y));
    return picture;
}

}  // namespace engine
