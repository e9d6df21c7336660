#pragma once

#include <vector>

#include "engine/graphics/Surface.h"

namespace engine {

/// A line through several points, with smooth edges. Its width is in world units, however its object
/// is scaled.
class LineStrip : public Surface {
public:
    std::vector<Vec3> points;
    /// The points are places in the world; else they move with the object.
    bool isInWorld = false;
    float startWidth = 0.1f, endWidth = 0.1f;
    float widthMultiplier = 1;
    Color startColor, endColor;  // it fades from one to the other
    /// How round ends and corners are: the number of extra points there. 0 leaves them square.
    int capVertices = 0, cornerVertices = 0;
    /// Goes back to its first point.
    bool isClosed = false;

    void setWidth(float width) { startWidth = endWidth = width; }
    void setColors(const Color& both) { startColor = endColor = both; }

    void draw(Painter& painter) override;
    Bounds localBounds() const override;
    Bounds worldBounds() const override;

    MORE_FIELDS(Surface, points, isInWorld, startWidth, endWidth, widthMultiplier, startColor, endColor,
                capVertices, cornerVertices, isClosed)

private:
    /// A point on the way, and the way to the next one.
    struct Joint {
        Vec3 position;
        float share;         // of the whole length up to here
        Vec2 forward, back;  // directions to the next joint and from the one before
        float room;          // to the nearer neighbour
    };

    void findJoints();
    void build(float pixel, const PictureLook& look);
    void addCorner(const Joint& joint, float pixel, const PictureLook& look);
    void addCap(const Joint& joint, Vec2 outwards, bool isStart, float pixel, const PictureLook& look);
    void addCut(const Joint& joint, Vec2 left, Vec2 right, float pixel, const PictureLook& look,
                float alpha = 1);

    std::vector<Joint> joints_;
    std::vector<Vertex> vertices_;
    std::vector<std::uint16_t> indices_;
};

}  // namespace engine
