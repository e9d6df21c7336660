#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

/// Triangles that share their corners. Both of their faces are seen.
struct Mesh {
    std::vector<Vec3> vertices;
    std::vector<Vec2> uvs;  // empty, or one a vertex: from the texture's upper left corner, y down
    std::vector<std::uint16_t> triangles;  // three vertices each

    Bounds bounds() const;
    /// For each vertex on the outline the way out, in the plane of x and y; 0 for all others. Long
    /// where the outline has a sharp corner.
    std::vector<Vec2> outline(std::vector<std::uint16_t>& outlineEdges) const;
};

}  // namespace engine
