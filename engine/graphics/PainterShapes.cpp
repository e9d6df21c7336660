/*
 * Draws a box as up to three layers, each over the one before: shadow, filling, border. `box`
 * works out sizes in pixels and colours, and gets a small corner texture for each layer from
 * `corners_`. `boxPart` lays that texture over a grid of nine pieces, mirrored so that one corner
 * serves for all four. Texture sizes are in pixels and places in the space of the area, and
 * `pixel` converts between them.
 */
#include <algorithm>
#include <cmath>

#include "engine/graphics/Painter.h"
#include "engine/graphics/shapes/BoxLook.h"

// How boxes with round corners are drawn: as three by three pieces of one small texture.

namespace engine {

namespace {

/// Four lines down and four across, and the pieces between them.
constexpr auto gridIndices = [] {
    // Points are numbered row by row, four to a row, so +1 is the next across, +4 the one below
    // and +5 the one diagonal to it. Nine pieces of two triangles make 54.
    std::array<std::uint16_t, 54> indices{};
    std::size_t next = 0;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            if (row == 1 && column == 1) continue;  // the middle comes last, so that it can be left out
            const int corner = row * 4 + column;
            for (int step : {0, 1, 5, 0, 5, 4}) indices[next++] = std::uint16_t(corner + step);
        }
    for (int step : {5, 6, 10, 5, 10, 9}) indices[next++] = std::uint16_t(step);
    return indices;
}();

}  // namespace

/// `pixel` is how long one is in the space of `area`; `upper` and `lower` are the colours at its edges.
void Painter::boxPart(const CornerTexture& corner, float pixel, const Mat4& place, const Rect& area,
                      const Color& upper, const Color& lower, bool hasMiddle) {
    // Opposite corners may meet but not overlap.
    const Vec2 inside = glm::min(Vec2(corner.inside * pixel), area.size * 0.5f);
    const Vec2 outside(corner.outside * pixel);
    const float width = (corner.inside + corner.outside) * pixel;
    const Vec2 low = area.min, high = area.max();
    const float across[] = {low.x - outside.x, low.x + inside.x, high.x - inside.x, high.x + outside.x};
    const float down[] = {high.y + outside.y, high.y - inside.y, low.y + inside.y, low.y - outside.y};
    // Cuts the texture where the corner was cut, instead of squeezing it. With 4 inside and 1
    // outside, an area 6 high leaves 3 inside, and the texture is used up to (3 + 1) / 5 = 0.8.
    const Vec2 inner = corner.part.uv.min + (inside + outside) / width * corner.part.uv.size;
    Vertex vertices[16];
    for (int row = 0; row < 4; ++row) {
        // 0 at the upper edge, 1 at the lower. What lies outside the area takes the colour of the
        // nearer edge.
        const float share = area.size.y > 0 ? glm::clamp((high.y - down[row]) / area.size.y, 0.f, 1.f) : 0;
        const std::uint32_t color = packed(mix(upper, lower, share));
        for (int column = 0; column < 4; ++column)
            vertices[row * 4 + column] = {Vec3(place * glm::vec4(across[column], down[row], 0, 1)),
                                          {column % 3 == 0 ? corner.part.uv.min.x : inner.x,
                                           row % 3 == 0 ? corner.part.uv.min.y : inner.y},
                                          color};
    }
    triangles(corner.part, vertices,
              {gridIndices.data(), hasMiddle ? gridIndices.size() : gridIndices.size() - 6});
}

void Painter::box(const Mat4& place, const Rect& area, const Color& color, const BoxLook& look,
                  const Color& tint) {
    const Vec2 scale = sizeInPixels(place, Vec2(1));
    // No picture is involved, so a rehearsal has nothing to ask for here. The limits on scale also
    // keep the division below sound.
    if (isRehearsal || scale.x < 1e-4f || scale.y < 1e-4f || area.size.x <= 0 || area.size.y <= 0) return;
    const float pixel = 2 / (scale.x + scale.y);
    const float radius = std::clamp(look.cornerRadius, 0.f, std::min(area.size.x, area.size.y) / 2);
    // The alpha of `color` moves into `all`, and `upper` is made solid so that it doesn't count
    // twice.
    const Color all = tint.withAlpha(tint.a * color.a);
    const Color upper = color.withAlpha(1), lower = look.lowerColor.value_or(upper);
    float stretch = 1;
    if (const Color shadowColor = look.shadowColor * all; shadowColor.a > 0) {
        const CornerTexture& shadow = corners_.shadow(radius / pixel, look.shadowBlur / pixel, stretch);
        const Rect shadowArea{area.min + look.shadowOffset, area.size};
        const Vec2 shift = glm::abs(look.shadowOffset);
        // `upper` needs no test, its alpha being 1. With a blur of 8 an offset of 3 leaves the
        // middle out, one of 12 keeps it.
        const bool isHidden = look.isFilled && lower.a >= 1 && std::max(shift.x, shift.y) <= look.shadowBlur;
        boxPart(shadow, pixel * stretch, place, shadowArea, shadowColor, shadowColor, !isHidden);
    }
    if (look.isFilled && all.a > 0) {
        // Under a border the filling ends half way, so that it doesn't shine through the outer edge.
        const float inset = look.borderColor.a >= 1 ? look.borderWidth / 2 : 0;
        const Rect filling{area.min + inset, glm::max(area.size - 2 * inset, Vec2(0))};
        // The radius shrinks with the inset, so both curves keep the same centre: a border of 4
        // insets by 2, and a radius of 10 becomes 8.
        const CornerTexture& corner = corners_.corner(std::max(radius - inset, 0.f) / pixel, 0, stretch);
        boxPart(corner, pixel * stretch, place, filling, upper * all, lower * all, true);
    }
    if (const Color border = look.borderColor * all; look.borderWidth > 0 && border.a > 0) {
        const CornerTexture& corner = corners_.corner(radius / pixel, look.borderWidth / pixel, stretch);
        boxPart(corner, pixel * stretch, place, area, border, border, false);
    }
}

}  // namespace engine
