#include "engine/ui/painting/PaintSurface.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>

#include "engine/graphics/Painter.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Transform.h"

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

void PaintSurface::paste(const Bitmap& part, const Region& region, Bitmap& onto) {
    for (int y = 0; y < part.height; ++y)
        std::copy_n(part.at(0, y), part.width * 4, onto.at(region.left, region.top + y));
}

// The paper

void PaintSurface::onCreate() {
    paint_ = Bitmap(int(resolution.x), int(resolution.y));
    std::ranges::fill(paint_.pixels, 255);
    settled_ = paint_;
    unshown_ = whole();
}

void PaintSurface::setOutline(const Picture& lines) {
    outline_ = lines.pixels(paint_.width, paint_.height);
    unshown_ = whole();
}

void PaintSurface::beginWith(const Picture& earlier) {
    const Vec2 room = resolution / earlier.size();
    const Vec2 size = glm::max(glm::round(earlier.size() * std::min(room.x, room.y)), Vec2(1));
    Bitmap pixels = earlier.pixels(int(size.x), int(size.y));
    layOver(pixels, paint_, (paint_.width - pixels.width) / 2, (paint_.height - pixels.height) / 2);
    settled_ = paint_;
    history_.clear();
    unshown_ = whole();
}

void PaintSurface::beginAfter(const Picture& earlier) {
    beginWith(earlier);
    history_.push_back({whole(), settled_});
    std::ranges::fill(paint_.pixels, 255);
    settled_ = paint_;
}

// Painting

Vec2 PaintSurface::pixelUnder(const PointerEvent& event) const {
    const Vec2 share = (Vec2(transform().toLocal(event.pointOn(transform()))) - area().min) / area().size;
    return Vec2(share.x, 1 - share.y) * resolution;
}

void PaintSurface::onPointerDown(PointerEvent& event) {
    const Vec2 point = fingers_[event.pointer] = pixelUnder(event);
    paintLine(point, point);
    onStrokeBegan();
}

void PaintSurface::onBeginDrag(PointerEvent& event) { event.isCarrying = false; }

void PaintSurface::onDrag(PointerEvent& event) {
    const auto finger = fingers_.find(event.pointer);
    if (finger == fingers_.end()) return;
    const Vec2 point = pixelUnder(event);
    paintLine(std::exchange(finger->second, point), point);
}

void PaintSurface::onPointerUp(PointerEvent& event) {
    if (!event.isCancelled) onDrag(event);
    if (fingers_.erase(event.pointer) > 0) finishStep();
}

void PaintSurface::paintLine(Vec2 from, Vec2 to) {
    const auto pen = cairoOn(paint_);
    cairo_set_source_rgba(pen.get(), brush.color.b, brush.color.g, brush.color.r, brush.color.a);
    cairo_set_line_width(pen.get(), brush.size);
    cairo_set_line_cap(pen.get(), CAIRO_LINE_CAP_ROUND);
    cairo_move_to(pen.get(), from.x, from.y);
    cairo_line_to(pen.get(), to.x, to.y);
    cairo_stroke(pen.get());

    const float reach = brush.size / 2 + 2;
    const Vec2 low = glm::clamp(glm::min(from, to) - reach, Vec2(0), resolution);
    const Vec2 high = glm::clamp(glm::max(from, to) + reach, Vec2(0), resolution);
    const Region touched{int(low.x), int(low.y), int(high.x), int(high.y)};
    stepRegion_.enclose(touched);
    unshown_.enclose(touched);
}

void PaintSurface::clear() {
    if (isBlank()) return;
    std::ranges::fill(paint_.pixels, 255);
    stepRegion_ = unshown_ = whole();
    finishStep();
}

bool PaintSurface::isBlank() const {
    return std::ranges::all_of(paint_.pixels, [](auto byte) { return byte == 255; });
}

// Undoing

void PaintSurface::finishStep() {
    const Region region = std::exchange(stepRegion_, {});
    if (region.isEmpty()) return;
    history_.push_back({region, cut(settled_, region)});
    paste(cut(paint_, region), region, settled_);
    std::size_t bytes = 0;
    for (const Patch& patch : history_) bytes += patch.pixels.pixels.size();
    for (; bytes > historyBytes; history_.pop_front()) bytes -= history_.front().pixels.pixels.size();
    isChanged_ = true;
    onStepFinished();
}

void PaintSurface::undo() {
    if (!canUndo()) return;
    const Patch& patch = history_.back();
    paste(patch.pixels, patch.region, paint_);
    paste(patch.pixels, patch.region, settled_);
    unshown_.enclose(patch.region);
    history_.pop_back();
    isChanged_ = true;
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
    Bitmap part = cut(paint_, region);
    if (!outline_.isEmpty()) layOver(outline_, part, -region.left, -region.top);
    texture_->update(region.left, region.top, part);
}

void PaintSurface::draw(Painter& painter) {
    upload();
    painter.picture(picture_, transform().matrix(), area(), {.color = shownColor()});
}

}  // namespace engine
