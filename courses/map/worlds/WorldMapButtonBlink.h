#pragma once

#include <string>

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Lets the button of a world blink until the child has once gone there by it.
class WorldMapButtonBlink : public engine::Component {
public:
    engine::Ref<engine::Graphic> svgImage;
    std::string world;  // its scene

    void UpdateColor(engine::Color newColor) { svgImage->color = newColor; }

    void onStart() override;

    FIELDS(svgImage, world)
};

}  // namespace Kelvaro
