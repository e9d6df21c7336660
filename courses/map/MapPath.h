#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The way through a landscape, on the landscape's own object and in its units: from its pivot, y up.
class MapPath : public engine::Component {
public:
    std::vector<engine::Vec2> points;  // close enough together to be walked in straight lines
    std::vector<int> stops;            // the points on which the nodes lie, in order

    FIELDS(points, stops)
};

}  // namespace Kelvaro
