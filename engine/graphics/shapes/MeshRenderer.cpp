/*
 * Draws a mesh with a soft rim by laying a thin fading strip along each outline edge. What depends
 * on the mesh alone, its indices, outline and bounds, is worked out once in setMesh(). The
 * vertices are made anew for each look, since the strip's width in mesh units follows from the
 * scale on the screen. build() has to add them in the order that the indices expect: first the
 * mesh's own, then four for each edge.
 */
#include "engine/graphics/shapes/MeshRenderer.h"

#include "engine/scene/Transform.h"

namespace engine {

REGISTER(MeshRenderer);

void MeshRenderer::setMesh(std::shared_ptr<const Mesh> mesh) {
    mesh_ = std::move(mesh);
    indices_.clear();
    waysOut_.clear();
    bounds_ = mesh_ ? mesh_->bounds() : Bounds();
    if (!mesh_) return;
    waysOut_ = mesh_->outline(outlineEdges_);
    indices_ = mesh_->triangles;
    // Each edge gets a strip of its own, of four new vertices.
    const std::size_t first = mesh_->vertices.size();
    // With 4 mesh vertices the second edge takes 8 to 11. Strips whose last index would not fit
    // into 16 bits are left out.
    for (std::size_t i = 0; i < outlineEdges_.size() / 2 && first + i * 4 + 3 <= 0xFFFF; ++i)
        for (std::size_t corner : {0, 1, 2, 0, 2, 3})
            indices_.push_back(std::uint16_t(first + i * 4 + corner));
}

/// The edge fades over one pixel, half of it inside the outline.
void MeshRenderer::build(const Mat4& place, float pixel, const PictureLook& look) {
    const std::uint32_t full = packed(look.color);
    vertices_.clear();
    // Vertices off the outline have a way of 0 and stay in place whatever `outwards` is.
    auto add = [&](std::size_t i, float outwards, std::uint32_t shade) {
        const Vec3 point = mesh_->vertices[i] + Vec3(waysOut_[i] * (outwards * pixel), 0);
        vertices_.push_back(
            {Vec3(place * glm::vec4(point, 1)), mesh_->uvs.empty() ? Vec2(0.5f) : mesh_->uvs[i], shade});
    };
    for (std::size_t i = 0; i < mesh_->vertices.size(); ++i) add(i, -0.5f, full);
    for (std::size_t i = 0; i + 1 < outlineEdges_.size(); i += 2) {
        const std::size_t from = outlineEdges_[i], to = outlineEdges_[i + 1];
        add(from, -0.5f, full);
        add(to, -0.5f, full);
        add(to, 0.5f, 0);
        add(from, 0.5f, 0);
    }
}

void MeshRenderer::draw(Painter& painter) {
    if (!mesh_ || mesh_->vertices.empty()) return;
    const Mat4& place = transform().matrix();
    const Vec2 scale = painter.sizeInPixels(place, Vec2(1));
    // A scale of 0 must end here, as the next step divides by it.
    if (scale.x + scale.y <= 0 || !painter.sees(place, {Vec2(bounds_.min()), Vec2(bounds_.size())})) return;
    drawWithLight([&](const PictureLook& look) {
        const TexturePart texture = painter.wholeTexture(picture, look);
        // The mean size of a pixel in mesh units: 40 and 60 pixels a unit give 2 / 100 = 0.02.
        build(place, 2 / (scale.x + scale.y), look);
        // Moves the uvs into the texture's part. build() has just refilled the vertices, so none
        // is moved twice.
        if (texture.texture)
            for (Vertex& vertex : vertices_) vertex.uv = texture.uv.min + vertex.uv * texture.uv.size;
        painter.triangles(texture, vertices_, indices_, look.blend);
    });
}

}  // namespace engine
