/*
 * Turns an image into a slice of a ring and sets its looks from the public fields in every frame.
 * OnUpdate goes first, so what a listener changes there shows in the same frame; hovering sets a
 * flag that onFrame reads.
 */
#include "spare/CircleBeat.h"

#include "engine/core/Log.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

REGISTER(CircleBeat);

void CircleBeat::onStart() {
    image_ = &object().getOrAdd<engine::Image>();
    image_->type = engine::Image::Type::Filled;
    image_->fillFrom = engine::FillFrom::Clockwise;
    image_->color = {1, 0, 0};
    // The image wants a share of the full circle: 90 degrees give 0.25.
    image_->fillAmount = size / 360;
}

void CircleBeat::onFrame() {
    OnUpdate(this);
    image_->color = isHovered_ ? engine::Color::white() : color;
    image_->fillAmount = size / 360;
    image_->box().size = engine::Vec2(outerPos);
    transform().setLocalAngle(startPos);
}

void CircleBeat::onHover(bool isOver) {
    isHovered_ = isOver;
    if (isOver) engine::logInfo("The pointer is over {0}", object().name);
}

}  // namespace Kelvaro
