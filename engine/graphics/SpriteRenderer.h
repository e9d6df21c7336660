#pragma once

#include "engine/graphics/Picture.h"
#include "engine/graphics/Surface.h"

namespace engine {

/// A picture in the world.
class SpriteRenderer : public Surface {
public:
    enum class DrawMode {
        Simple,
        Sliced,  // the picture's border keeps its width, the rest stretches
        Tiled,   // side by side
    };

    std::shared_ptr<Picture> picture;
    float pixelsPerUnit = 100;  // units of the picture to one unit of the object's space
    Vec2 pivot{0.5f};
    bool flipX = false, flipY = false;
    DrawMode drawMode = DrawMode::Simple;
    Vec2 size{1};  // in the object's space, unless it is drawn simply

    /// In the object's own space.
    Rect area() const;
    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override { draw(painter); }
    Bounds localBounds() const override;

    MORE_FIELDS(Surface, picture, pixelsPerUnit, pivot, flipX, flipY, drawMode, size)
};

}  // namespace engine
