/*
 * Interpolates between keys sorted by time, and thins out a line of points. evaluate searches by
 * halves, so it relies on the order that add keeps. simplifiedLine keeps the first point, and
 * keepBetween appends the others in rising order by splitting at the farthest one.
 */
#include "playalong/LinearCurve.h"

#include <algorithm>

namespace Kelvaro::Notation {

namespace {

float distanceFromLine(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 along = to - from, off = point - from;
    // The cross product divided by the base is the height above the line: for (1, 3) over (0, 0)
    // to (4, 0) it is 12 / 4 = 3. Equal ends have no direction and would divide by 0.
    return from == to ? glm::length(off) : std::abs(along.x * off.y - along.y * off.x) / glm::length(along);
}

/// Adds those after `first`, up to and with `last`.
void keepBetween(std::span<const Vec2> points, int first, int last, float tolerance, std::vector<int>& kept) {
    int farthest = first;
    float distance = std::max(tolerance, 0.f);
    for (int i = first + 1; i < last; ++i) {
        const float own = distanceFromLine(points[i], points[first], points[last]);
        if (own > distance) std::tie(farthest, distance) = std::pair(i, own);
    }
    // No point strays beyond the tolerance, so the end alone stands for the whole stretch.
    if (farthest == first) return kept.push_back(last);
    keepBetween(points, first, farthest, tolerance, kept);
    keepBetween(points, farthest, last, tolerance, kept);
}

}  // namespace

bool LinearCurve::add(double time, float value) {
    const auto place = std::ranges::lower_bound(keys, time, {}, &Key::time);
    if (place != keys.end() && place->time == time) return false;
    keys.insert(place, {time, value});
    return true;
}

float LinearCurve::evaluate(double time) const {
    if (keys.empty()) return 0;
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    // Keys from add never share a time, so the division below can't be by 0.
    const Key& before = next[-1];
    return glm::mix(before.value, next->value, (time - before.time) / (next->time - before.time));
}

std::vector<int> simplifiedLine(std::span<const Vec2> points, float tolerance) {
    if (points.empty()) return {};
    std::vector<int> kept{0};
    if (points.size() > 1) keepBetween(points, 0, int(points.size()) - 1, tolerance, kept);
    return kept;
}

}  // namespace Kelvaro::Notation
