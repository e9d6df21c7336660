#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace Kelvaro {

/// A part of a ring: the image of its object, filled round.
class CircleBeat : public engine::Component {
public:
    float size = 1;                       // degrees
    float outerPos = 0;                   // how large the ring is, in canvas units
    float startPos = 0;                   // degrees against the clock
    engine::Color color{1, 0, 0};         // white under the pointer
    engine::Event<CircleBeat*> OnUpdate;  // every frame, before it takes its looks

    void onStart() override;
    void onFrame() override;
    void onHover(bool isOver) override;
    void onPointerEnter(engine::PointerEvent&) override { onHover(true); }
    void onPointerExit(engine::PointerEvent&) override { onHover(false); }

    FIELDS(size, outerPos, startPos, color, OnUpdate)

private:
    engine::Ref<engine::Image> image_;
    bool isHovered_ = false;
};

}  // namespace Kelvaro
