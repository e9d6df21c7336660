#include "engine/input/Collider.h"

#include <algorithm>

#include "engine/graphics/Drawable.h"
#include "engine/input/Colliders.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER(BoxCollider);
REGISTER(CircleCollider);
REGISTER(PolygonCollider);

void Collider::onEnable() { colliders().all_.push_back(this); }
void Collider::onDisable() { std::erase(colliders().all_, this); }

bool Collider::containsWorld(Vec2 worldPoint) const {
    return contains(Vec2(transform().toLocal(Vec3(worldPoint, transform().position().z))));
}

Bounds Collider::worldBounds() const { return transform().toWorld(Bounds::of(area())); }

Rect BoxCollider::area() const {
    if (size != Vec2(0)) return {center - size * 0.5f, size};
    const auto* drawable = get<Drawable>();
    const Bounds picture = drawable ? drawable->localBounds() : Bounds();
    return {Vec2(picture.min()) + center, Vec2(picture.size())};
}

void BoxCollider::cover(const Bounds& worldBox) {
    center = Vec2(transform().toLocal(worldBox.center));
    size = glm::abs(Vec2(worldBox.size()) / Vec2(transform().scale()));
}

std::optional<float> BoxCollider::meets(Vec2 from, Vec2 to) const {
    const Rect own = area();
    float enters = 0, leaves = 1;
    for (int axis = 0; axis < 2; ++axis) {
        const float way = to[axis] - from[axis];
        const float low = own.min[axis] - from[axis], high = own.max()[axis] - from[axis];
        if (way == 0) {
            if (low > 0 || high < 0) return std::nullopt;
            continue;
        }
        enters = std::max(enters, std::min(low / way, high / way));
        leaves = std::min(leaves, std::max(low / way, high / way));
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::optional<float> CircleCollider::meets(Vec2 from, Vec2 to) const {
    if (contains(from)) return 0.f;
    const Vec2 way = to - from, toCenter = center - from;
    const float length = glm::length(way);
    if (length == 0) return std::nullopt;
    const float nearest = glm::dot(toCenter, way) / length;  // along the ray
    const float besideSquared = glm::dot(toCenter, toCenter) - nearest * nearest;
    const float insideSquared = radius * radius - besideSquared;
    if (insideSquared < 0) return std::nullopt;
    const float share = (nearest - std::sqrt(insideSquared)) / length;
    return share >= 0 && share <= 1 ? std::optional(share) : std::nullopt;
}

bool PolygonCollider::contains(Vec2 point) const {
    bool isInside = false;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % points.size()];
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            isInside = !isInside;
    }
    return isInside;
}

std::optional<float> PolygonCollider::meets(Vec2 from, Vec2 to) const {
    if (contains(from)) return 0.f;
    auto cross = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
    std::optional<float> first;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], edge = points[(i + 1) % points.size()] - a, way = to - from;
        const float slope = cross(way, edge);
        if (slope == 0) continue;
        const float alongWay = cross(a - from, edge) / slope, alongEdge = cross(a - from, way) / slope;
        const bool isHit = alongWay >= 0 && alongWay <= 1 && alongEdge >= 0 && alongEdge <= 1;
        if (isHit && (!first || alongWay < *first)) first = alongWay;
    }
    return first;
}

Rect PolygonCollider::area() const {
    if (points.empty()) return {};
    Vec2 low = points[0], high = points[0];
    for (Vec2 point : points) low = glm::min(low, point), high = glm::max(high, point);
    return {low, high - low};
}

}  // namespace engine
