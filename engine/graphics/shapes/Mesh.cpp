/*
 * Measures a triangle mesh and finds its rim, with the way in which each rim vertex moves to go
 * outwards. An edge is on the rim when one triangle alone has it, so vertices in equal places are
 * first joined under one index. Rim edges add their normals to both ends; the sums are scaled,
 * then copied to all vertices of that place.
 */
#include "engine/graphics/shapes/Mesh.h"

#include <algorithm>
#include <tuple>

namespace engine {

Bounds Mesh::bounds() const {
    if (vertices.empty()) return {};
    Bounds box{vertices[0], Vec3(0)};
    for (const Vec3& vertex : vertices) box.enclose(vertex);
    return box;
}

std::vector<Vec2> Mesh::outline(std::vector<std::uint16_t>& outlineEdges) const {
    // Vertices may stand in one place several times; there they count as the first of them.
    std::vector<std::uint16_t> sorted(vertices.size()), same(vertices.size());
    for (std::size_t i = 0; i < sorted.size(); ++i) sorted[i] = std::uint16_t(i);
    // The index breaks ties, so the lowest one leads each group of equal places and becomes its
    // entry in `same`.
    auto place = [&](std::uint16_t i) { return std::tuple(vertices[i].x, vertices[i].y, vertices[i].z, i); };
    std::sort(sorted.begin(), sorted.end(), [&](auto a, auto b) { return place(a) < place(b); });
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        const bool isNew = i == 0 || vertices[sorted[i]] != vertices[sorted[i - 1]];
        same[sorted[i]] = isNew ? sorted[i] : same[sorted[i - 1]];
    }

    struct Edge {
        std::uint16_t low, high;        // the same for both triangles that share it
        std::uint16_t from, to, third;  // with the triangle's last corner
        bool operator<(const Edge& other) const {
            return std::tie(low, high) < std::tie(other.low, other.high);
        }
        bool meets(const Edge& other) const { return low == other.low && high == other.high; }
    };
    std::vector<Edge> edges;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        for (std::size_t side = 0; side < 3; ++side) {
            const std::uint16_t from = triangles[i + side], to = triangles[i + (side + 1) % 3];
            const std::uint16_t a = same[from], b = same[to];
            if (a != b)
                edges.push_back({std::min(a, b), std::max(a, b), from, to, triangles[i + (side + 2) % 3]});
        }
    std::sort(edges.begin(), edges.end());

    std::vector<Vec2> ways(vertices.size(), Vec2(0));
    outlineEdges.clear();
    for (std::size_t i = 0; i < edges.size(); ++i) {
        const Edge& edge = edges[i];
        // Edges with the same two ends are neighbours after the sort, so one look to either side
        // finds a twin.
        if ((i > 0 && edge.meets(edges[i - 1])) || (i + 1 < edges.size() && edge.meets(edges[i + 1])))
            continue;
        const Vec2 from(vertices[edge.from]), along = Vec2(vertices[edge.to]) - from;
        // At right angles to the edge, and turned if it points to the third corner: (0, 0) to (1,
        // 0) with the third at (0, 1) gives (0, -1).
        Vec2 out{along.y, -along.x};
        if (glm::dot(out, Vec2(vertices[edge.third]) - from) > 0) out = -out;
        const float length = glm::length(out);
        // An edge that runs along z alone has no length here, and the division below would fail.
        if (length <= 0) continue;
        for (std::uint16_t end : {same[edge.from], same[edge.to]}) ways[end] += out / length;
        outlineEdges.push_back(edge.from);
        outlineEdges.push_back(edge.to);
    }
    for (std::size_t i = 0; i < ways.size(); ++i) {
        // Two edges a corner: half the sum of their ways, made so long that both move by 1.
        const float square = glm::dot(ways[i], ways[i]);
        constexpr float bluntest = 0.5f;
        // A right angle sums to (1, 1), square 2, and stays so; a straight run sums to (0, 2),
        // square 4, and becomes (0, 1). `bluntest` holds the factor to 4, so needle-sharp corners
        // don't shoot far out.
        if (same[i] == i && square > 0) ways[i] *= 2 / std::max(square, bluntest);
    }
    for (std::size_t i = 0; i < ways.size(); ++i) ways[i] = ways[same[i]];
    return ways;
}

}  // namespace engine
