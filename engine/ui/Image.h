#pragma once

#include "engine/graphics/Picture.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A picture, or plain colour, that fills its box.
class Image : public Graphic {
public:
    std::shared_ptr<Picture> picture;
    /// Keeps the picture's shape, within the box.
    bool keepsShape = true;

    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override { draw(painter); }
    Vec2 preferredSize(float = 0) const override { return picture ? picture->size() : Vec2(0); }

    MORE_FIELDS(Graphic, picture, keepsShape)
};

}  // namespace engine
