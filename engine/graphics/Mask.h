#pragma once

#include "engine/graphics/Painter.h"
#include "engine/scene/Component.h"

namespace engine {

/// Shows what is below its object only within its own area: a scroll view's window, or the eye
/// that a pupil moves in. What is on the object itself stays as it is.
///
/// The area is that of the object's box or sprite.
class Mask final : public Component {
public:
    /// Only where this picture isn't clear; none: the whole area.
    std::shared_ptr<Picture> shape;
    float cornerRadius = 0;
    /// In the object's own space, for one that has neither box nor sprite.
    Rect ownArea;

    Rect area() const;
    /// Whether something there in the world may be seen. A picture's clear parts count as well.
    bool shows(Vec3 worldPoint) const;
    Clip clip(Painter& painter, const Clip* outer) const;

    FIELDS(shape, cornerRadius, ownArea)
};

}  // namespace engine
