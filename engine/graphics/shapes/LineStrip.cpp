/*
 * Turns a row of points into triangles whose edges fade out. draw first has findJoints put the
 * points into world space with their directions and shares of the length; build then walks the
 * joints for each look and lets addCorner or addCap choose the cuts across the line. addCut adds
 * four vertices per cut and ties them to the cut before, so cuts have to come in the line's
 * direction, with left on the same side throughout.
 */
#include "engine/graphics/shapes/LineStrip.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Transform.h"

namespace engine {

REGISTER(LineStrip);

namespace {

Vec2 leftOf(Vec2 direction) { return {-direction.y, direction.x}; }

// Counterclockwise for a positive angle, like leftOf, which turns by a quarter: (1, 0) becomes (0,
// 1).
Vec2 turned(Vec2 direction, float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {direction.x * c - direction.y * s, direction.x * s + direction.y * c};
}

// Positive when `to` lies to the left of `from`, between -pi and pi. The lengths don't matter.
float angleBetween(Vec2 from, Vec2 to) {
    return std::atan2(from.x * to.y - from.y * to.x, glm::dot(from, to));
}

}  // namespace

void LineStrip::findJoints() {
    joints_.clear();
    const Mat4& place = transform().matrix();
    auto add = [&](const Vec3& point) {
        const Vec3 position = isInWorld ? point : Vec3(place * glm::vec4(point, 1));
        // A point on top of the last one would make the division by the distance below fail. Depth
        // doesn't count, so a point that differs only in z is left out too.
        if (joints_.empty() || glm::length(Vec2(position - joints_.back().position)) > 1e-6f)
            joints_.push_back({position, 0, Vec2(0), Vec2(0), 0});
    };
    for (const Vec3& point : points) add(point);
    if (isClosed && !points.empty()) add(points.front());
    if (joints_.size() < 2) return;

    float length = 0;
    for (std::size_t i = 0; i + 1 < joints_.size(); ++i) {
        Joint &joint = joints_[i], &next = joints_[i + 1];
        const Vec2 way(next.position - joint.position);
        const float distance = glm::length(way);
        joint.forward = next.back = way / distance;
        // `room` already holds the distance from the joint before. Ways of 3 and 1 give rooms of
        // 3, 1, 1 and, after the division, shares of 0, 0.75, 1.
        joint.room = i == 0 ? distance : std::min(joint.room, distance);
        next.room = distance;
        next.share = length += distance;
    }
    for (Joint& joint : joints_) joint.share /= length;
    if (isClosed) {
        // The first and last joint are the same place, so both need both directions to be built as
        // the same corner.
        joints_.front().back = joints_.back().back;
        joints_.back().forward = joints_.front().forward;
    }
}

/// Four vertices across the line: its edges fade over one pixel. `left` and `right` lead to them, as
/// long as half the line's width counts there.
void LineStrip::addCut(const Joint& joint, Vec2 left, Vec2 right, float pixel, const PictureLook& look,
                       float alpha) {
    const float half = glm::mix(startWidth, endWidth, joint.share) * widthMultiplier / 2;
    // With a pixel of 1, a half width of 3 is solid to 2.5 and clear at 3.5. A half width of 0.25
    // gives 0 and 1, at half the alpha.
    const float inner = std::max(half - pixel / 2, 0.f), outer = std::max(half, pixel / 2) + pixel / 2;
    Color shown = mix(startColor, endColor, joint.share) * look.color;
    shown.a *= alpha * std::min(1.f, 2 * half / pixel);  // what is thinner than a pixel is fainter instead
    const std::uint32_t shade = packed(shown);
    const auto first = std::uint16_t(vertices_.size());
    auto add = [&](Vec2 offset, std::uint32_t vertexColor) {
        vertices_.push_back({joint.position + Vec3(offset, 0), {0.5f, 0.5f}, vertexColor});
    };
    add(left * outer, 0);
    add(left * inner, shade);
    add(right * inner, shade);
    add(right * outer, 0);
    if (first == 0) return;
    // Three strips of two triangles join this cut to the one before: for the second cut, `first`
    // is 4 and the first strip is 0, 1, 5 and 0, 5, 4.
    for (int strip = 0; strip < 3; ++strip)
        for (int corner : {-4, -3, 1, -4, 1, 0}) indices_.push_back(std::uint16_t(first + strip + corner));
}

void LineStrip::addCorner(const Joint& joint, float pixel, const PictureLook& look) {
    const Vec2 before = leftOf(joint.back), after = leftOf(joint.forward);
    const float angle = angleBetween(before, after);
    const Vec2 middle = turned(before, angle / 2);
    // How much longer the way to a pointed corner is than half the width: 1.41 for a turn of 90
    // degrees. The limit of 0.05 keeps it at 20 when the line turns back on itself.
    const float sharpness = 1 / std::max(std::cos(angle / 2), 0.05f);
    const float half = std::max(glm::mix(startWidth, endWidth, joint.share) * widthMultiplier / 2, 1e-6f);
    // On the inner side the edges meet, unless the next joint is too near for that.
    const Vec2 inner = middle * std::min(sharpness, std::max(joint.room / half, 1.f));
    const bool turnsLeft = angle > 0;
    auto cut = [&](Vec2 outer) {
        // `outer` is given on the left side. In a left turn the outer side is the right one, so it
        // is turned over.
        turnsLeft ? addCut(joint, inner, -outer, pixel, look) : addCut(joint, outer, -inner, pixel, look);
    };
    constexpr float sharpest = 2;
    // One cut makes a pointed corner, for turns below 120 degrees, where the sharpness reaches 2.
    // A sharper turn without corner vertices gets two cuts below, which flatten it.
    if (std::abs(angle) < 0.02f || (cornerVertices == 0 && sharpness < sharpest))
        return cut(middle * sharpness);
    const int steps = std::max(cornerVertices, 1);
    for (int i = 0; i <= steps; ++i) cut(turned(before, angle * float(i) / float(steps)));
}

void LineStrip::addCap(const Joint& joint, Vec2 outwards, bool isStart, float pixel,
                       const PictureLook& look) {
    // At the start `outwards` points against the line, so it is turned back to keep left on the
    // line's left.
    const Vec2 left = leftOf(isStart ? -outwards : outwards);
    if (capVertices == 0) {
        // A straight end fades over one pixel as well.
        Joint end = joint;
        const Vec3 step(outwards * (pixel / 2), 0);
        // The start goes from outside to inside, the end from inside to outside; the outer cut is
        // the clear one.
        for (int side : {1, -1}) {
            end.position = joint.position + step * float(isStart ? side : -side);
            addCut(end, left, -left, pixel, look, (side > 0) == isStart ? 0.f : 1.f);
        }
        return;
    }
    for (int i = 0; i <= capVertices; ++i) {
        // The start runs from the tip, at 90 degrees, to the full width, and the end the other
        // way. Two cap vertices give cuts at 0, 45 and 90 degrees.
        const float share = float(isStart ? capVertices - i : i) / float(capVertices);
        const float angle = share * glm::half_pi<float>();
        const Vec2 forward = outwards * std::sin(angle), aside = left * std::cos(angle);
        addCut(joint, forward + aside, forward - aside, pixel, look);
    }
}

void LineStrip::build(float pixel, const PictureLook& look) {
    vertices_.clear();
    indices_.clear();
    for (std::size_t i = 0; i < joints_.size(); ++i) {
        const Joint& joint = joints_[i];
        if (isClosed || (i > 0 && i + 1 < joints_.size()))
            addCorner(joint, pixel, look);
        else
            addCap(joint, i == 0 ? -joint.forward : joint.back, i == 0, pixel, look);
    }
}

void LineStrip::draw(Painter& painter) {
    findJoints();
    const float unit = painter.sizeInPixels(Mat4(1), Vec2(1)).y;
    if (joints_.size() < 2 || unit <= 0) return;
    // The joints serve for every look, but the colours are part of the vertices, so those are
    // built anew for each.
    drawWithLight([&](const PictureLook& look) {
        build(1 / unit, look);
        painter.triangles({}, vertices_, indices_, look.blend);
    });
}

Bounds LineStrip::localBounds() const {
    if (points.empty()) return {};
    auto local = [&](const Vec3& point) { return isInWorld ? transform().toLocal(point) : point; };
    // Starts at the first point, so that the origin isn't enclosed unless the line reaches it. The
    // width isn't included here.
    Bounds bounds{local(points[0]), Vec3(0)};
    for (const Vec3& point : points) bounds.enclose(local(point));
    return bounds;
}

Bounds LineStrip::worldBounds() const {
    if (points.empty()) return {transform().position(), Vec3(0)};
    auto world = [&](const Vec3& point) { return isInWorld ? point : transform().toWorld(point); };
    Bounds bounds{world(points[0]), Vec3(0)};
    for (const Vec3& point : points) bounds.enclose(world(point));
    // The wider end counts for the whole line: widths of 0.1 and 0.3 with a multiplier of 2 add
    // 0.3 on each side, whatever the object's scale.
    const float half = std::max(startWidth, endWidth) * widthMultiplier / 2;
    bounds.extents += Vec3(half, half, 0);
    return bounds;
}

}  // namespace engine
