#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Texture.h"

namespace engine {

/// A corner of a triangle: where in the world, where in the texture, and what colour.
struct Vertex {
    Vec3 position{0};
    Vec2 uv{0};
    std::uint32_t color = 0xFFFFFFFF;  // see `packed`
};

/// As vertices carry it: one byte each, multiplied by alpha.
std::uint32_t packed(const Color& color);

/// A part of a texture; `uv` runs from its top left corner, y down, from 0 to 1.
struct TexturePart {
    std::shared_ptr<const Texture> texture;  // none: plain colour
    Rect uv{{0, 0}, {1, 1}};
};

enum class Blend { Normal, Additive };

/// Draws textured triangles in the order in which they come, as few calls as it can.
class Painter {
public:
    Painter();
    ~Painter();

    /// From here on triangles go through this view, into the present framebuffer.
    void begin(const Mat4& viewProjection);
    void end();

    void triangles(const TexturePart& texture, std::span<const Vertex> vertices,
                   std::span<const std::uint16_t> indices, Blend blend = Blend::Normal);
    /// `area` is in the space that `place` takes to the world.
    void quad(const TexturePart& texture, const Mat4& place, const Rect& area, const Color& color,
              Blend blend = Blend::Normal);

    int callsLastFrame() const { return callsLastFrame_; }

private:
    void flush();

    unsigned program_ = 0, vertexArray_ = 0, vertexBuffer_ = 0, indexBuffer_ = 0;
    int viewUniform_ = -1;
    std::shared_ptr<const Texture> white_;
    std::shared_ptr<const Texture> texture_;
    Blend blend_ = Blend::Normal;
    std::vector<Vertex> vertices_;
    std::vector<std::uint16_t> indices_;
    int calls_ = 0, callsLastFrame_ = 0;
};

}  // namespace engine
