#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The way through a landscape, on the landscape's own object and in its units: from its pivot, y up.
class MapPath : public engine::Component {
public:
    std::vector<engine::Vec2> points;  // close enough together to be walked in straight lines
    std::vector<int> stops;            // the points on which the nodes lie, in order

    /// How far along the path the node of that number lies. Where there aren't as many nodes as stops,
    /// they share the way from the first stop to the last evenly.
    float wayToStop(int nodeNr, int nodeCount) const;
    engine::Vec2 pointAt(float way) const;
    float length() const { return wayToPoint(int(points.size()) - 1); }

    FIELDS(points, stops)

private:
    float wayToPoint(int pointNr) const;
};

}  // namespace Kelvaro
