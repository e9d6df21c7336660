/*
 * Measures a landscape's line of points by the distance walked from its first point. Nodes and the
 * figure are both placed by such a distance, which pointAt() turns back into a position.
 */
#include "courses/map/MapPath.h"

namespace Kelvaro {

REGISTER(MapPath);

float MapPath::wayToPoint(int pointNr) const {
    float way = 0;
    for (int i = 0; i < pointNr; ++i) way += glm::distance(points.at(i), points.at(i + 1));
    return way;
}

float MapPath::wayToStop(int nodeNr, int nodeCount) const {
    if (nodeCount == std::ssize(stops)) return wayToPoint(stops[nodeNr]);
    // With stops at 100 and 500 along the way, three nodes get the shares 0, 0.5 and 1 and so lie
    // at 100, 300 and 500. The max keeps a lone node from dividing by zero and puts it on the
    // first stop.
    const float share = float(nodeNr) / float(std::max(nodeCount - 1, 1));
    return glm::mix(wayToPoint(stops.front()), wayToPoint(stops.back()), share);
}

engine::Vec2 MapPath::pointAt(float way) const {
    for (std::size_t i = 1; i < points.size(); ++i) {
        const float length = glm::distance(points[i - 1], points[i]);
        // Two points that coincide have a length of 0, which a way of 0 or more doesn't undercut,
        // so they are passed over without a division by zero.
        if (way < length) return glm::mix(points[i - 1], points[i], way / length);
        way -= length;
    }
    return points.back();
}

}  // namespace Kelvaro
