#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

/// Pixels on the processor's side: red, green, blue, alpha, with the colour already multiplied by
/// alpha; the top row first.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Bitmap() = default;
    Bitmap(int w, int h) : width(w), height(h), pixels(std::size_t(w) * h * 4) {}
    bool isEmpty() const { return pixels.empty(); }
    std::uint8_t* at(int x, int y) { return pixels.data() + (std::size_t(y) * width + x) * 4; }
    const std::uint8_t* at(int x, int y) const { return pixels.data() + (std::size_t(y) * width + x) * 4; }
    /// Alpha not multiplied in.
    Color colorAt(int x, int y) const;
    void setColor(int x, int y, const Color& color);
};

/// Pixels on the graphics side.
class Texture {
public:
    enum class Edge { Clamp, Repeat };

    explicit Texture(const Bitmap& bitmap, Edge edge = Edge::Clamp);
    Texture(int width, int height);
    ~Texture();
    Texture(const Texture&) = delete;

    int width() const { return width_; }
    int height() const { return height_; }
    unsigned id() const { return id_; }
    /// `x` and `y` are those of the part's upper left corner.
    void update(int x, int y, const Bitmap& part);
    /// The same where nothing was shown from since the latest change, so that it counts as none.
    void fill(int x, int y, const Bitmap& part);
    /// Another one after each change, and unlike that of any other texture.
    std::uint64_t revision() const { return revision_; }
    void noteChange() { revision_ = ++latestRevision; }

private:
    static inline std::uint64_t latestRevision = 1;

    int width_, height_;
    unsigned id_ = 0;
    std::uint64_t revision_ = ++latestRevision;
};

/// A part of a texture; `uv` runs from its top left corner, y down, from 0 to 1.
struct TexturePart {
    std::shared_ptr<const Texture> texture;  // none: plain colour
    Rect uv{{0, 0}, {1, 1}};
};

}  // namespace engine
