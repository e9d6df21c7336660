/*
 * Draws pictures as textured quads and triangle fans, and works out clips from areas and shapes.
 * The drawing methods measure how many pixels a picture takes and ask `sheetOf` for a drawing of
 * that size; for one that isn't there yet it leaves a wish in `missing_`, and they draw nothing. A
 * sheet that is found goes through `piece` or `sector`, which fit its covered part to the area, or
 * straight to `quad`. Sizes, visibility and clips all depend on the view, so `begin` has to come
 * first.
 */
#include <algorithm>
#include <cmath>

#include "engine/graphics/Graphics.h"
#include "engine/graphics/Painter.h"

// How pictures are drawn: whole, in part, with corners that keep their size, side by side.

namespace engine {

namespace {

/// Turned about the middle of `area`.
Mat4 flipped(const Mat4& place, const Rect& area, const PictureLook& look) {
    // Mirroring takes x to 2c - x, c being the middle: in an area from 2 to 6 the point 2 lands on
    // 6. The shift has to be added before the axis is negated, as it is measured along the old
    // one.
    if (!look.flipX && !look.flipY) return place;
    Mat4 result = place;
    if (look.flipX) {
        result[3] += result[0] * (2 * area.center().x);
        result[0] = -result[0];
    }
    if (look.flipY) {
        result[3] += result[1] * (2 * area.center().y);
        result[1] = -result[1];
    }
    return result;
}

// Stands in for a sheet where no picture is given. It lives as long as the program, so `sheetOf`
// can hand out its address.
const PictureSheet plainColor{.isOpaque = true};

/// Goes round clockwise from the top.
Vec2 directionOf(float degrees) {
    const float angle = glm::radians(degrees);
    return {std::sin(angle), std::cos(angle)};
}

/// Where the way from the centre leaves a rectangle about it.
Vec2 rimAt(Vec2 half, Vec2 direction) {
    // Counts how many steps of `direction` reach the side edge and the upper or lower one; the
    // smaller number is met first. With half (4, 2) and direction (0.6, 0.8) these are 6.67 and
    // 2.5, which gives (1.5, 2). The tiny minimum avoids dividing by zero along an axis.
    const Vec2 steps = half / glm::max(glm::abs(direction), Vec2(1e-6f));
    return direction * std::min(steps.x, steps.y);
}

/// A few corners of a convex shape.
struct Polygon {
    // `add` doesn't check for room. A sector starts with at most 4 points and each of its four
    // cuts adds at most one to a convex shape, so it stays within 8.
    Vec2 points[12];
    int count = 0;
    void add(Vec2 point) { points[count++] = point; }

    /// Leaves what is on the inner side of a line along an axis.
    Polygon cut(int axis, float limit, float inward) const {
        // `inward` is 1 to keep what is above the limit, -1 for what is below. Points on the line
        // are kept and make no crossing of their own, so none comes twice. Where an edge crosses,
        // the distances give the place: 3 inside and 1 outside is 3 / 4 of the way from a to b.
        Polygon rest;
        for (int i = 0; i < count; ++i) {
            const Vec2 a = points[i], b = points[(i + 1) % count];
            const float insideA = (a[axis] - limit) * inward, insideB = (b[axis] - limit) * inward;
            if (insideA >= 0) rest.add(a);
            if ((insideA > 0 && insideB < 0) || (insideA < 0 && insideB > 0))
                rest.add(glm::mix(a, b, insideA / (insideA - insideB)));
        }
        return rest;
    }
};

}  // namespace

/// None: there is nothing to be seen of it, now or at all.
const PictureSheet* Painter::sheetOf(const std::shared_ptr<Picture>& picture, Vec2 pixels,
                                     const PictureLook& look, bool isRepeated) {
    if (!picture) return &plainColor;
    // Written as a negation so that sizes that aren't numbers are turned away too.
    if (!(pixels.x >= 0.5f && pixels.y >= 0.5f)) return nullptr;
    constexpr float most = 1e6f;  // far more than is ever drawn, and still a whole number
    pixels = glm::min(pixels, most);
    // Whole pixels, rounded to the nearest, so that sizes such as 119.8 and 120.3 share one
    // version.
    PictureVersion version{std::max(1, int(pixels.x + 0.5f)), std::max(1, int(pixels.y + 0.5f)), look.isGrey,
                           isRepeated};
    PictureStore& pictures = graphics().pictures;
    const PictureSheet* sheet =
        isRehearsal ? pictures.findExactly(*picture, version) : pictures.find(*picture, version);
    // Each picture and version is wished for once, however often it is drawn.
    if (!sheet && std::none_of(missing_.begin(), missing_.end(),
                               [&](auto& m) { return m.picture == picture && m.version == version; }))
        missing_.push_back({picture, version});
    // A sheet that covers nothing is there but has nothing to show. It leaves no wish, and callers
    // may divide by the covered width.
    return sheet && sheet->covered.size.x > 0 ? sheet : nullptr;
}

/// Shows the part `source` of the whole picture, from 0 to 1, in `area`.
void Painter::piece(const PictureSheet& sheet, const Mat4& place, const Rect& area, const Rect& source,
                    const PictureLook& look) {
    // The outer edges keep the smooth margin that the sheet has beyond them.
    constexpr float beyond = 1;
    Vec2 low = source.min, high = source.max();
    // Only edges at 0 or 1 are widened; cuts inside the picture stay exact. Limiting to `covered`
    // then takes back what the sheet doesn't have.
    for (int axis = 0; axis < 2; ++axis) {
        if (low[axis] <= 0) low[axis] = -beyond;
        if (high[axis] >= 1) high[axis] = 1 + beyond;
    }
    const Rect& covered = sheet.covered;
    low = glm::max(low, covered.min);
    high = glm::min(high, covered.max());
    if (low.x >= high.x || low.y >= high.y) return;

    // `area` belongs to all of `source`, so a smaller covered part keeps its place: covered from
    // 0.1 to 0.9, an area 200 wide is drawn from 20 to 180.
    const Vec2 scale = area.size / source.size;
    const Rect target{area.min + (low - source.min) * scale, (high - low) * scale};
    // The picture's y goes up and the texture's down, so the upper edge of the part gives the
    // smaller texture coordinate.
    const Vec2 uvScale = sheet.texture.uv.size / covered.size;
    const Rect uv{sheet.texture.uv.min + Vec2(low.x - covered.min.x, covered.max().y - high.y) * uvScale,
                  (high - low) * uvScale};
    quad({sheet.texture.texture, uv}, place, target, look.color, look.blend);
}

void Painter::picture(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area,
                      const PictureLook& look) {
    // A rehearsal also asks for pictures that are out of view.
    if (look.color.a <= 0 || (!isRehearsal && !sees(place, area))) return;
    const Vec2 pixels = sizeInPixels(place, area.size);
    const PictureSheet* sheet = sheetOf(picture, pixels, look);
    if (!sheet) return;
    PictureLook used = look;
    // Only where it pays: another blend is another call.
    const bool isLarge = pixels.x * pixels.y > viewPixels_.x * viewPixels_.y / 6;
    // Going without blending needs every pixel to be solid: an opaque sheet, full alpha and no
    // clip shape. Large is more than a sixth of the view: in 1200 by 800 pixels, 500 by 400 is
    // enough.
    if (isLarge && sheet->isOpaque && !clips_[std::size_t(clip_)].hasShape && look.color.a >= 1 &&
        look.blend == Blend::Normal)
        used.blend = Blend::None;
    piece(*sheet, flipped(place, area, look), area, {{0, 0}, {1, 1}}, used);
}

void Painter::filled(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area,
                     FillFrom from, float amount, const PictureLook& look, float startAngle) {
    const float share = std::clamp(amount, 0.f, 1.f);
    if (share <= 0) return;
    if (share >= 1) return this->picture(picture, place, area, look);
    const PictureSheet* sheet = sheetOf(picture, sizeInPixels(place, area.size), look);
    if (!sheet) return;
    // Mirrored about the whole area and not about the part, so the fill is mirrored along with the
    // picture: with `flipX`, one from the left grows from the right on the screen.
    const Mat4 turned = flipped(place, area, look);
    Rect part{{0, 0}, {1, 1}};
    switch (from) {
        case FillFrom::Clockwise:
            return sector(*sheet, turned, area, startAngle, startAngle + 360 * share, look);
        // The sweep ends at the start angle instead of beginning there, since `sector` needs
        // `from` below `to`.
        case FillFrom::Counterclockwise:
            return sector(*sheet, turned, area, startAngle - 360 * share, startAngle, look);
        case FillFrom::Left:
            part.size.x = share;
            break;
        case FillFrom::Right:
            part = {{1 - share, 0}, {share, 1}};
            break;
        case FillFrom::Bottom:
            part.size.y = share;
            break;
        case FillFrom::Top:
            part = {{0, 1 - share}, {1, share}};
            break;
    }
    // The same share is taken of picture and area, so the picture is uncovered rather than
    // squeezed. From the right with 0.3, an area 200 wide shows its last 60.
    piece(*sheet, turned, {area.min + part.min * area.size, part.size * area.size}, part, look);
}

/// The part between two angles in degrees, clockwise from the top.
void Painter::sector(const PictureSheet& sheet, const Mat4& place, const Rect& area, float from, float to,
                     const PictureLook& look) {
    const Vec2 center = area.center();
    // From here on points are measured from the centre of the area. `half` reaches far enough to
    // hold both the area and the sheet's margins on every side; the cuts below trim that down to
    // what the sheet covers.
    const Rect covered{area.min + sheet.covered.min * area.size - center, sheet.covered.size * area.size};
    const Vec2 half = glm::max(area.size * 0.5f, glm::max(glm::abs(covered.min), glm::abs(covered.max())));
    const std::uint32_t tint = packed(look.color);
    // A quarter at a time, so that each part is convex and has one corner of the rectangle at most.
    for (float start = from; start < to - 1e-4f;) {
        // Ends at the next multiple of 90 or at `to`: 30 to 200 becomes 30 to 90, 90 to 180 and
        // 180 to 200. `floor` does this for negative angles as well, and the small addition keeps
        // a start just short of a multiple from giving a sliver.
        const float end = std::min(to, (std::floor(start / 90 + 1e-4f) + 1) * 90);
        const Vec2 a = directionOf(start), b = directionOf(end), middle = directionOf((start + end) / 2);
        const Vec2 corner = half * glm::sign(middle);
        Polygon shape;
        shape.add(Vec2(0));
        shape.add(rimAt(half, a));
        // Negative where v lies clockwise of u. The corner only belongs to the part if it is
        // strictly between both rays; on a ray, `rimAt` has already given it.
        auto turn = [](Vec2 u, Vec2 v) { return u.x * v.y - u.y * v.x; };
        if (turn(a, corner) < 0 && turn(corner, b) < 0) shape.add(corner);
        shape.add(rimAt(half, b));
        shape = shape.cut(0, covered.min.x, 1).cut(0, covered.max().x, -1);
        shape = shape.cut(1, covered.min.y, 1).cut(1, covered.max().y, -1);

        Vertex vertices[12];
        std::uint16_t indices[30];
        int indexCount = 0;
        const Rect& uv = sheet.texture.uv;
        for (int i = 0; i < shape.count; ++i) {
            const Vec2 point = shape.points[i];
            const Vec2 share = (point - covered.min) / covered.size;
            vertices[i] = {Vec3(place * glm::vec4(point + center, 0, 1)),
                           uv.min + Vec2(share.x, 1 - share.y) * uv.size, tint};
            // A fan about the first point, which works because the part is convex: n points give n
            // - 2 triangles, so 12 points would fill the 30 indices.
            if (i >= 2)
                for (int index : {0, i - 1, i}) indices[indexCount++] = std::uint16_t(index);
        }
        triangles(sheet.texture, {vertices, std::size_t(shape.count)}, {indices, std::size_t(indexCount)},
                  look.blend);
        start = end;
    }
}

void Painter::sliced(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area, float unit,
                     const PictureLook& look) {
    if (!picture || look.color.a <= 0 || (!isRehearsal && !sees(place, area))) return;
    const Vec2 size = picture->size();
    // The sheet is as large as the whole picture at `unit`, not as the area, so the borders come
    // out sharp and only the rest is stretched.
    const PictureSheet* sheet = sheetOf(picture, sizeInPixels(place, size * unit), look);
    if (!sheet) return;
    const Mat4 turned = flipped(place, area, look);
    const Border& border = picture->border;
    // In the order left, bottom, right, top, in units of the picture.
    const Vec2 low{border[0], border[1]}, high{border[2], border[3]};
    // Where there is no room for both borders they shrink together.
    const Vec2 room = area.size / glm::max((low + high) * unit, Vec2(1e-6f));
    // One factor for both directions, so that corners keep their proportions. Borders of 20 and 20
    // in a width of 30 shrink to 0.75, 15 each, and leave no middle.
    const float shown = unit * std::min({room.x, room.y, 1.f});
    const Vec2 sources[] = {{0, 0}, low / size, 1.f - high / size, {1, 1}};
    const Vec2 targets[] = {area.min, area.min + low * shown, area.max() - high * shown, area.max()};
    for (int x = 0; x < 3; ++x)
        for (int y = 0; y < 3; ++y) {
            const Vec2 from{sources[x].x, sources[y].y}, to{sources[x + 1].x, sources[y + 1].y};
            const Vec2 start{targets[x].x, targets[y].y}, end{targets[x + 1].x, targets[y + 1].y};
            // Drops columns and rows without width, as `piece` divides by the size of its source.
            if (to.x > from.x && to.y > from.y && end.x > start.x && end.y > start.y)
                piece(*sheet, turned, {start, end - start}, {from, to - from}, look);
        }
}

void Painter::tiled(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area, Vec2 tile,
                    const PictureLook& look) {
    if (!picture || look.color.a <= 0 || (!isRehearsal && !sees(place, area))) return;
    const PictureSheet* sheet = sheetOf(picture, sizeInPixels(place, tile), look, /*isRepeated=*/true);
    if (!sheet) return;
    // A single quad whose texture coordinates run past 0 to 1, which takes a sheet that fills its
    // texture and repeats. The lower edge is at 1, so whole tiles start at the lower left and cut
    // ones end up right and at the top: 1.5 tiles high runs from -0.5 to 1.
    const Vec2 times = area.size / tile;
    quad({sheet->texture.texture, {{0, 1 - times.y}, times}}, flipped(place, area, look), area, look.color,
         look.blend);
}

TexturePart Painter::wholeTexture(const std::shared_ptr<Picture>& picture, const PictureLook& look) {
    // A mesh has no area to measure, so the picture's own size serves as its size in pixels.
    const PictureSheet* sheet =
        picture ? sheetOf(picture, picture->size(), look, /*isRepeated=*/true) : nullptr;
    return sheet ? sheet->texture : TexturePart();
}

Clip Painter::clipTo(const Mat4& place, const Rect& area, float cornerRadius,
                     const std::shared_ptr<Picture>& shape, const Clip* outer) {
    const Rect view{viewCorner_, viewPixels_};
    // Starts from the outer clip with its shape, which stays unless a new one replaces it below.
    Clip clip = outer ? *outer : Clip{view};
    const PictureSheet* sheet = shape ? sheetOf(shape, sizeInPixels(place, area.size), {}) : &plainColor;
    // Until the shape is there nothing shows, rather than everything.
    if (!sheet) return {{view.min, Vec2(0)}};
    const Rect shown{area.min + sheet->covered.min * area.size, sheet->covered.size * area.size};

    const Vec2 x = toPixels(Vec3(place[0])), y = toPixels(Vec3(place[1]));
    // From -1 to 1 in the view to pixels of the framebuffer: 0.5 in a view 800 wide is 600 from
    // its corner. There is no division by w, so this holds for views without perspective.
    const Vec2 center =
        viewCorner_ + (Vec2(view_ * place * glm::vec4(shown.center(), 0, 1)) + 1.f) * 0.5f * viewPixels_;
    // Half of the upright box around the turned area: 100 by 50 turned by 90 degrees reaches 25
    // across and 50 up.
    const Vec2 reach = (glm::abs(x) * shown.size.x + glm::abs(y) * shown.size.y) * 0.5f;
    const Vec2 low = glm::max(center - reach, clip.area.min),
               high = glm::min(center + reach, clip.area.max());
    clip.area = {low, glm::max(high - low, Vec2(0))};

    const float turned = x.x * y.y - x.y * y.x;
    const bool isUpright = std::abs(x.y) + std::abs(y.x) < 1e-4f * (std::abs(x.x) + std::abs(y.y));
    // An upright rectangle is fully described by the box. An area seen edge on has no inverse, so
    // it also stops here.
    if ((isUpright && !shape && cornerRadius <= 0) || std::abs(turned) < 1e-9f) return clip;
    const Vec2 length{glm::length(x), glm::length(y)};
    // The axes are brought to length 1 first, so the inverse undoes turning and slanting but not
    // scale, and the shape's space stays in pixels.
    const glm::mat2 toShape = glm::inverse(glm::mat2(x / length.x, y / length.y));
    clip.hasShape = true;
    clip.toShape = glm::mat3x2(toShape[0], toShape[1], -(toShape * center));
    clip.halfSize = shown.size * 0.5f * length;
    clip.cornerRadius = cornerRadius * length.x;
    clip.picture = sheet->texture;
    return clip;
}

}  // namespace engine
