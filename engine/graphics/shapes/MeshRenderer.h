#pragma once

#include <memory>

#include "engine/graphics/Surface.h"
#include "engine/graphics/shapes/Mesh.h"

namespace engine {

/// A mesh in the world, with smooth edges.
class MeshRenderer : public Surface {
public:
    /// The texture that its `uvs` speak of; none: plain colour.
    std::shared_ptr<Picture> picture;

    /// Several may share one. It is not to be changed afterwards.
    void setMesh(std::shared_ptr<const Mesh> mesh);
    const std::shared_ptr<const Mesh>& mesh() const { return mesh_; }

    void draw(Painter& painter) override;
    Bounds localBounds() const override { return bounds_; }

    MORE_FIELDS(Surface, picture)

private:
    void build(const Mat4& place, float pixel, const PictureLook& look);

    std::shared_ptr<const Mesh> mesh_;
    Bounds bounds_;
    std::vector<Vec2> waysOut_;
    std::vector<std::uint16_t> outlineEdges_, indices_;
    std::vector<Vertex> vertices_;  // as drawn last
};

}  // namespace engine
