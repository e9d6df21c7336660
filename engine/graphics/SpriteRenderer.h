#pragma once

#include "engine/graphics/Drawable.h"
#include "engine/graphics/Picture.h"

namespace engine {

/// A picture in the world.
class SpriteRenderer : public Drawable {
public:
    std::shared_ptr<Picture> picture;
    float pixelsPerUnit = 100;  // units of the drawing to one world unit
    Vec2 pivot{0.5f};

    void draw(Painter& painter) override;
    Bounds localBounds() const override;

    MORE_FIELDS(Drawable, picture, pixelsPerUnit, pivot)

private:
    Rect area() const;
};

}  // namespace engine
