#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Quat = glm::quat;
using Mat4 = glm::mat4;

/// Red, green, blue and alpha from 0 to 1, alpha not multiplied in.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color white() { return {}; }
    static constexpr Color black() { return {0, 0, 0, 1}; }
    static constexpr Color clear() { return {0, 0, 0, 0}; }
    /// Reads "#RGB", "#RRGGBB" or "#RRGGBBAA"; false leaves the colour as it was.
    static bool parse(std::string_view text, Color& color);
    /// "#RRGGBB", with two more digits where alpha is below 1.
    std::string text() const;

    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};

/// A share from 0 to 1 as one byte of a colour.
inline std::uint8_t colorByte(float share) { return std::uint8_t(glm::clamp(share, 0.f, 1.f) * 255 + 0.5f); }

Color mix(const Color& from, const Color& to, float share);

/// A rectangle from its lower left corner, y up.
struct Rect {
    Vec2 min{0};
    Vec2 size{0};

    Vec2 max() const { return min + size; }
    Vec2 center() const { return min + size * 0.5f; }
    bool contains(Vec2 p) const {
        return p.x >= min.x && p.y >= min.y && p.x <= min.x + size.x && p.y <= min.y + size.y;
    }
    bool operator==(const Rect&) const = default;
};

/// An axis-aligned box as centre and half size.
struct Bounds {
    Vec3 center{0};
    Vec3 extents{0};

    /// Flat, at depth 0.
    static Bounds of(const Rect& rect) { return between(Vec3(rect.min, 0), Vec3(rect.max(), 0)); }
    static Bounds between(Vec3 low, Vec3 high) { return {(low + high) * 0.5f, (high - low) * 0.5f}; }
    Vec3 min() const { return center - extents; }
    Vec3 max() const { return center + extents; }
    Vec3 size() const { return extents * 2.f; }
    void enclose(Vec3 point);
    void enclose(const Bounds& other);
    /// Edges count as inside; flat boxes forgive a rounding error in depth.
    bool contains(Vec3 point) const;
};

}  // namespace engine
