#pragma once

#include "engine/ui/Box.h"

namespace Kelvaro {

/// Fits the sprite beside it, a background, to the height of a canvas.
class ScaleImage : public engine::Component {
public:
    engine::Ref<engine::Box> BoundingBox, canvas;
    float scaleDownBy = 0.8f;

    void fitImage();

    FIELDS(BoundingBox, canvas, scaleDownBy)
    OPERATIONS(fitImage)
};

}  // namespace Kelvaro
