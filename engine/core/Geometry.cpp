/*
 * Reads, writes and blends colours, and grows and tests boxes. Boxes are stored as centre and half
 * size, so growing one goes through its corners and back.
 */
#include "engine/core/Geometry.h"

#include <charconv>

#include <fmt/format.h>

namespace engine {

namespace {

bool hexDigits(std::string_view digits, int& value) {
    // The check of `end` refuses a piece that is read only in part, such as "1G".
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    return error == std::errc() && end == digits.data() + digits.size();
}

}  // namespace

bool Color::parse(std::string_view text, Color& color) {
    if (text.empty() || text[0] != '#') return false;
    text.remove_prefix(1);
    const std::size_t width = text.size() == 3 ? 1 : 2;
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) return false;
    // Alpha starts at 1, so three or six digits give an opaque colour. "#F80" becomes 15/15, 8/15
    // and 0/15, and `color` is written only once all parts are read.
    float parts[4] = {1, 1, 1, 1};
    for (std::size_t i = 0; i * width < text.size(); ++i) {
        int value = 0;
        if (!hexDigits(text.substr(i * width, width), value)) return false;
        parts[i] = float(value) / (width == 1 ? 15.f : 255.f);
    }
    color = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

std::string Color::text() const {
    std::string result = fmt::format("#{:02X}{:02X}{:02X}", colorByte(r), colorByte(g), colorByte(b));
    // The rounded byte decides, not the share: an alpha of 0.999 rounds to 255 and gets no digits.
    if (colorByte(a) < 255) result += fmt::format("{:02X}", colorByte(a));
    return result;
}

Color mix(const Color& from, const Color& to, float share) {
    return {glm::mix(from.r, to.r, share), glm::mix(from.g, to.g, share), glm::mix(from.b, to.b, share),
            glm::mix(from.a, to.a, share)};
}

// A default box is a point at the origin, which stays enclosed; start from a first point or box to
// avoid that.
void Bounds::enclose(Vec3 point) { *this = between(glm::min(min(), point), glm::max(max(), point)); }

void Bounds::enclose(const Bounds& other) {
    *this = between(glm::min(min(), other.min()), glm::max(max(), other.max()));
}

bool Bounds::contains(Vec3 point) const {
    constexpr float roundingError = 1e-4f;
    const Vec3 distance = glm::abs(point - center) - extents;
    return distance.x <= 0 && distance.y <= 0 && distance.z <= roundingError;
}

}  // namespace engine
