/*
 * Paints strokes with Cairo on sheets in memory and sends what changed to a texture. A finger's
 * stroke grows on a transparent sheet in `lines_`; `finish` saves the pixels below it in
 * `history_`, merges it into `paint_` and reports a step. `remember` has to run before `paint_`
 * changes, or undo would bring back the wrong pixels. Whatever alters the look widens `unshown_`,
 * which `upload` empties as it sends that rectangle. `onCreate` makes the sheet that the other
 * calls work on, so it comes first.
 */
#include "engine/ui/painting/PaintSurface.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Painter.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(PaintSurface);

namespace {

/// Beyond it the oldest steps are forgotten.
constexpr std::size_t historyBytes = 64 << 20;

/// For as long as it lives Cairo draws on the bitmap, with red and blue the other way round.
std::unique_ptr<cairo_t, void (*)(cairo_t*)> cairoOn(Bitmap& bitmap) {
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        bitmap.pixels.data(), CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4);
    cairo_t* cairo = cairo_create(surface);
    // The context holds a reference of its own, so the surface lives until the context is
    // destroyed.
    cairo_surface_destroy(surface);
    return {cairo, cairo_destroy};
}

void layOver(Bitmap& top, Bitmap& ground, int x, int y) {
    const auto source = cairoOn(top), target = cairoOn(ground);
    cairo_set_source_surface(target.get(), cairo_get_target(source.get()), x, y);
    cairo_paint(target.get());
}

}  // namespace

void PaintSurface::Region::enclose(const Region& other) {
    // An empty region may sit at 0, 0 and would pull the upper left corner there.
    if (other.isEmpty()) return;
    *this = isEmpty() ? other
                      : Region{std::min(left, other.left), std::min(top, other.top),
                               std::max(right, other.right), std::max(bottom, other.bottom)};
}

Bitmap PaintSurface::cut(const Bitmap& from, const Region& region) {
    Bitmap part(region.right - region.left, region.bottom - region.top);
    for (int y = 0; y < part.height; ++y)
        std::copy_n(from.at(region.left, region.top + y), part.width * 4, part.at(0, y));
    return part;
}

// Equal neighbours become one run, and runs go on over the ends of rows: an all white sheet of
// 1920 by 1080 is a single run of 2,073,600 pixels in 8 bytes.
PaintSurface::Patch::Patch(const Bitmap& from, const Region& part) : region(part) {
    for (int y = region.top; y < region.bottom; ++y)
        for (int x = region.left; x < region.right; ++x) {
            std::uint32_t pixel;
            std::memcpy(&pixel, from.at(x, y), sizeof pixel);
            if (runs.empty() || runs.back().pixel != pixel) runs.push_back({pixel, 0});
            ++runs.back().length;
        }
    runs.shrink_to_fit();
}

void PaintSurface::Patch::paste(Bitmap& onto) const {
    auto run = runs.begin();
    std::uint32_t used = 0;
    for (int y = region.top; y < region.bottom; ++y)
        for (int x = region.left; x < region.right; ++x) {
            // Moves on just before a further pixel is needed, so `run` isn't read past the last
            // one.
            if (used == run->length) ++run, used = 0;
            std::memcpy(onto.at(x, y), &run->pixel, sizeof run->pixel);
            ++used;
        }
}

// The paper

void PaintSurface::onCreate() {
    paint_ = Bitmap(int(resolution.x), int(resolution.y));
    std::ranges::fill(paint_.pixels, 255);
    unshown_ = whole();
}

void PaintSurface::setOutline(const Picture& lines) {
    outline_ = lines.pixels(paint_.width, paint_.height);
    paintOverOutline();
    unshown_ = whole();
}

/// Gives each pixel that the lines have touched the paint that is nearest to it.
void PaintSurface::paintOverOutline() {
    const int width = paint_.width, count = width * paint_.height;
    const auto around = [&](int pixel, auto visit) {
        const int x = pixel % width;
        // Without the tests on `x`, the last pixel of a row would count the first of the next row
        // as its neighbour.
        if (x > 0) visit(pixel - 1);
        if (x + 1 < width) visit(pixel + 1);
        if (pixel >= width) visit(pixel - width);
        if (pixel + width < count) visit(pixel + width);
    };
    std::vector<bool> isCovered(count);
    for (int pixel = 0; pixel < count; ++pixel) {
        if (outline_.pixels[4 * pixel + 3] == 0) continue;
        isCovered[pixel] = true;
        // Sheets that were kept a little stretched have a trace of the lines beside them.
        around(pixel, [&](int next) { isCovered[next] = true; });
    }
    // Paint spreads inwards from the uncovered rim, ring by ring, as the list is worked off in
    // order while it grows. A rim pixel may be listed twice, which does no harm: a covered pixel
    // is filled once and then no longer counts as covered. Where everything is covered the list
    // stays empty and the paint is left as it was.
    std::vector<int> reached;
    for (int pixel = 0; pixel < count; ++pixel)
        if (isCovered[pixel])
            around(pixel, [&](int next) {
                if (!isCovered[next]) reached.push_back(next);
            });
    for (std::size_t i = 0; i < reached.size(); ++i) {
        const int pixel = reached[i];
        around(pixel, [&](int next) {
            if (!isCovered[next]) return;
            isCovered[next] = false;
            std::copy_n(&paint_.pixels[4 * pixel], 4, &paint_.pixels[4 * next]);
            reached.push_back(next);
        });
    }
}

void PaintSurface::beginWith(const Picture& earlier) {
    // The smaller ratio fits both ways: 1000 by 1000 on a sheet of 1920 by 1080 gives 1.92 and
    // 1.08, so it becomes 1080 by 1080 and starts at x = 420.
    const Vec2 room = resolution / earlier.size();
    const Vec2 size = glm::max(glm::round(earlier.size() * std::min(room.x, room.y)), Vec2(1));
    Bitmap pixels = earlier.pixels(int(size.x), int(size.y));
    std::ranges::fill(paint_.pixels, 255);
    layOver(pixels, paint_, (paint_.width - pixels.width) / 2, (paint_.height - pixels.height) / 2);
    // The patches hold pixels of the former sheet, and undo would paste them into this one.
    history_.clear();
    isTouched_ = false;
    unshown_ = whole();
}

// Painting

Vec2 PaintSurface::pixelUnder(const PointerEvent& event, Vec2 place) const {
    const Vec2 share = (box().toLocal(place, *event.camera) - area().min) / area().size;
    // The box counts upwards and pixels count downwards: on 1920 by 1080, a share of 0.25, 0.75 is
    // the pixel 480, 270.
    return Vec2(share.x, 1 - share.y) * resolution;
}

void PaintSurface::onPointerDown(PointerEvent& event) {
    const Vec2 point = pixelUnder(event, event.position);
    // The line starts and ends at the same point, for which Cairo's round cap draws a dot, so a
    // mere tap leaves a mark.
    paintOn(lines_[event.pointer] = {point, brush}, point);
    onStrokeBegan();
}

void PaintSurface::onBeginDrag(PointerEvent& event) { event.isCarrying = false; }

void PaintSurface::onDrag(PointerEvent& event) {
    const auto line = lines_.find(event.pointer);
    if (line == lines_.end()) return;
    for (const Vec2 place : event.way) paintOn(line->second, pixelUnder(event, place));
}

void PaintSurface::onPointerUp(PointerEvent& event) {
    // Taken out of `lines_` first, so that listeners of `onStepFinished` find the stroke in
    // `paint_` alone.
    auto line = lines_.extract(event.pointer);
    if (!line) return;
    // A short way isn't dragged. After a new sheet, one that only rested leaves nothing on it.
    const bool hasPainted = !line.mapped().region.isEmpty();
    if (hasPainted && !event.isCancelled) paintOn(line.mapped(), pixelUnder(event, event.position));
    finish(line.mapped());
}

void PaintSurface::paintOn(Line& line, Vec2 to) {
    if (line.paint.isEmpty()) line.paint = Bitmap(paint_.width, paint_.height);
    const Vec2 from = std::exchange(line.end, to);
    const Color& color = line.brush.color;
    const auto pen = cairoOn(line.paint);
    // Blue goes in as red and red as blue, which undoes the swapped order in which Cairo stores
    // them.
    cairo_set_source_rgba(pen.get(), color.b, color.g, color.r, color.a);
    cairo_set_line_width(pen.get(), line.brush.size);
    cairo_set_line_cap(pen.get(), CAIRO_LINE_CAP_ROUND);
    cairo_move_to(pen.get(), from.x, from.y);
    cairo_line_to(pen.get(), to.x, to.y);
    cairo_stroke(pen.get());

    // The 2 spare pixels make up for the soft edge and for the fraction that `int` cuts off. With
    // a size of 24 the reach is 14. A stretch far outside the sheet is clamped to an empty region,
    // which `enclose` passes over.
    const float reach = line.brush.size / 2 + 2;
    const Vec2 low = glm::clamp(glm::min(from, to) - reach, Vec2(0), resolution);
    const Vec2 high = glm::clamp(glm::max(from, to) + reach, Vec2(0), resolution);
    const Region touched{int(low.x), int(low.y), int(high.x), int(high.y)};
    line.region.enclose(touched);
    unshown_.enclose(touched);
}

/// The finger may go on with a new one.
void PaintSurface::finish(Line& line) {
    // The line left behind keeps its end and brush but has no sheet and an empty region, so
    // further dragging goes on from the same point as a new step.
    Line done = std::exchange(line, {line.end, line.brush});
    if (done.region.isEmpty()) return;
    remember(done.region);
    layOver(done.paint, paint_, 0, 0);
    noteStep(done.region);
}

void PaintSurface::clear() {
    // Strokes under way become steps first, so that the patch for the clearing holds them and undo
    // brings them back.
    for (auto& [pointer, line] : lines_) finish(line);
    if (isBlank()) return;
    remember(whole());
    std::ranges::fill(paint_.pixels, 255);
    noteStep(whole());
}

bool PaintSurface::isBlank() {
    return std::ranges::all_of(paint().pixels, [](auto byte) { return byte == 255; });
}

Bitmap PaintSurface::paintIn(const Region& region) {
    // This is a copy, so unfinished strokes can be laid on it while `paint_` stays as it is. The
    // negative offsets below bring the region's corner to 0, 0.
    Bitmap part = cut(paint_, region);
    for (auto& [pointer, line] : lines_)
        if (!line.region.isEmpty()) layOver(line.paint, part, -region.left, -region.top);
    return part;
}

// Undoing

void PaintSurface::remember(const Region& region) {
    history_.emplace_back(paint_, region);
    const auto bytesOf = [](const Patch& patch) { return patch.runs.size() * sizeof(Patch::Run); };
    std::size_t bytes = 0;
    for (const Patch& patch : history_) bytes += bytesOf(patch);
    for (; bytes > historyBytes; history_.pop_front()) bytes -= bytesOf(history_.front());
}

void PaintSurface::undo() {
    if (!canUndo()) return;
    const Patch patch = std::move(history_.back());
    // Removed before `noteStep`, so that a listener who asks `canUndo` gets the answer for what is
    // left.
    history_.pop_back();
    patch.paste(paint_);
    noteStep(patch.region);
}

void PaintSurface::noteStep(const Region& region) {
    isTouched_ = true;
    unshown_.enclose(region);
    onStepFinished();
}

// Showing

/// Paint and outline become one picture, so that the screen is covered only once.
void PaintSurface::upload() {
    if (!texture_) {
        texture_ = std::make_shared<Texture>(paint_.width, paint_.height);
        picture_ = Picture::fromTexture({texture_}, resolution);
    }
    const Region region = std::exchange(unshown_, {});
    if (region.isEmpty()) return;
    Bitmap part = paintIn(region);
    if (!outline_.isEmpty()) layOver(outline_, part, -region.left, -region.top);
    texture_->update(region.left, region.top, part);
}

void PaintSurface::draw(Painter& painter) {
    upload();
    painter.picture(picture_, transform().matrix(), area(), {.color = shownColor()});
}

}  // namespace engine
