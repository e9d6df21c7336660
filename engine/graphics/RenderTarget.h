#pragma once

#include <memory>

#include "engine/graphics/Texture.h"

namespace engine {

/// A texture to draw into.
class RenderTarget {
public:
    RenderTarget(int width, int height);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;

    int width() const { return texture_->width(); }
    int height() const { return texture_->height(); }
    unsigned framebuffer() const { return framebuffer_; }
    void noteChange() { texture_->noteChange(); }
    /// The right way up.
    TexturePart texture() const { return {texture_, {{0, 1}, {1, -1}}}; }
    /// `area` is in pixels, y up, and kept to what there is.
    Bitmap read(const Rect& area) const;

private:
    std::shared_ptr<Texture> texture_;
    unsigned framebuffer_ = 0;
};

}  // namespace engine
