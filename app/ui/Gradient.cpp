/*
 * Works out the colour at a point, either by blending four corners or by reducing the point to one
 * share along the list of colours.
 */
#include "app/ui/Gradient.h"

#include <algorithm>

namespace Kelvaro {

using engine::Color;
using engine::mix;

REGISTER(Gradient);

Color Gradient::at(engine::Vec2 point) const {
    switch (kind) {
        case Kind::Linear:
            return along(point.x);
        case Kind::FourCorner:
            return mix(mix(colors.at(0), colors.at(1), point.y), mix(colors.at(3), colors.at(2), point.y),
                       point.x);
        case Kind::Radial:
            // The middle of an edge is 0.5 away and gives 1; a corner gives about 1.41, which
            // along() clamps to the last colour.
            return along(glm::distance(point, engine::Vec2(0.5f)) * 2);
    }
    return {};
}

Color Gradient::along(float share) const {
    // Needs at least one colour. With three, a share of 0.75 gives place 1.5, halfway between the
    // second and the third.
    const float place = std::clamp(share, 0.f, 1.f) * float(colors.size() - 1);
    const auto before = std::size_t(place);
    return mix(colors.at(before), colors.at(std::min(before + 1, colors.size() - 1)), place - float(before));
}

}  // namespace Kelvaro
