#pragma once

#include "engine/graphics/Painter.h"
#include "engine/graphics/Picture.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A picture, or plain colour, that fills its box.
class Image : public Graphic {
public:
    enum class Type {
        Simple,
        Sliced,  // the picture's border keeps its width, the rest stretches
        Tiled,   // side by side
        Filled,  // only a share of it, as bars and clocks have it
    };

    std::shared_ptr<Picture> picture;
    /// Shown instead while there is one.
    std::shared_ptr<Picture> overridePicture;
    Type type = Type::Simple;
    /// Keeps the picture's shape, within the box, where it is drawn whole.
    bool keepsShape = true;
    /// How large one unit of the picture is on the canvas where it is sliced or tiled.
    float pictureScale = 1;

    /// From 0 to 1; whatever is beyond shows as the whole.
    float fillAmount = 1;
    FillFrom fillFrom = FillFrom::Clockwise;
    float fillStart = 0;  // where round fills begin, in degrees clockwise from the top

    const std::shared_ptr<Picture>& shownPicture() const {
        return overridePicture ? overridePicture : picture;
    }
    /// Gives the box the size of the picture.
    void takePictureSize();

    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override { draw(painter); }
    Vec2 preferredSize(float width = 0) const override;

    MORE_FIELDS(Graphic, picture, overridePicture, type, keepsShape, pictureScale, fillAmount, fillFrom,
                fillStart)

private:
    Rect shownArea() const;
    void drawAt(Painter& painter, const Mat4& place, const Color& color) const;
};

/// The shadow that an image throws, as long as it is switched on.
class Shadow final : public Component {
public:
    Vec2 offset{5, -8};  // in canvas units
    Color color{0, 0, 0, 0.3f};

    FIELDS(offset, color)
};

}  // namespace engine
