#pragma once

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Lets a tween colour a world's button.
class WorldMapButtonBlink : public engine::Component {
public:
    engine::Ref<engine::Graphic> svgImage;

    void UpdateColor(engine::Color newColor) { svgImage->color = newColor; }

    FIELDS(svgImage)
};

}  // namespace Kelvaro
