/*
 * Draws letters with cairo and keeps their pictures, by key, in the atlas that all pictures share.
 * For a new key, the ink is measured on a recording surface, then drawn into an image of that
 * size, smeared if a blur is asked for, and added to the atlas. Letting go drops all pictures at
 * once and raises the generation, by which holders of a picture learn that they must ask again.
 */
#include "engine/text/GlyphStore.h"

#include <cairo/cairo.h>

#include <algorithm>
#include <cmath>

#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

// Counts the pixels of all letters kept. The letter that would go beyond it empties the store
// first.
constexpr std::size_t mostPixels = 8'000'000;
constexpr float margin = 1;  // keeps neighbours out of a letter that is stretched

/// One byte a pixel: how much of it the letter covers.
struct GlyphCoverage {
    int width, height;
    std::vector<std::uint8_t> pixels;
};

// Measuring and drawing both pass through here, so the extents fit what is drawn. `corner` is the
// picture's upper left as seen from the letter's origin: with corner (-3, -20) and shift 0.25 the
// origin lands at (3.25, 20).
void drawGlyph(cairo_t* context, const GlyphKey& key, Vec2 corner) {
    cairo_set_font_face(context, key.face);
    cairo_set_font_size(context, key.size);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_set_font_options(context, options);
    cairo_font_options_destroy(options);
    const cairo_glyph_t glyph{key.glyph, key.shift - corner.x, -corner.y};
    cairo_glyph_path(context, &glyph, 1);
    if (key.outline > 0) {
        cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
        // A stroke lies half on each side of the path, so an outline of 2 needs a line of 4. The
        // inner half vanishes under the fill, for which the path is preserved.
        cairo_set_line_width(context, 2 * key.outline);
        cairo_stroke_preserve(context);
    }
    cairo_fill(context);
}

/// Smears along rows, or along columns when `step` is the width.
void smear(std::vector<std::uint8_t>& pixels, int lines, int lineStep, int length, int step, int radius) {
    // sums[i] is the total of the first i pixels, so a window costs one subtraction whatever the
    // radius, and the pixels can be overwritten in place.
    std::vector<int> sums(std::size_t(length) + 1);
    for (int line = 0; line < lines; ++line) {
        std::uint8_t* first = pixels.data() + std::size_t(line) * lineStep;
        for (int i = 0; i < length; ++i) sums[i + 1] = sums[i] + first[std::size_t(i) * step];
        for (int i = 0; i < length; ++i) {
            const int from = std::max(i - radius, 0), to = std::min(i + radius + 1, length);
            // Dividing by the full window treats what lies outside as empty. With radius 1, the
            // row 0 90 0 becomes 30 30 30.
            first[std::size_t(i) * step] = std::uint8_t((sums[to] - sums[from]) / (2 * radius + 1));
        }
    }
}

GlyphCoverage cover(const GlyphKey& key, Vec2 corner, Vec2 size) {
    GlyphCoverage result{int(size.x), int(size.y), {}};
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, result.width, result.height);
    cairo_t* context = cairo_create(surface);
    drawGlyph(context, key, corner);
    cairo_destroy(context);
    cairo_surface_flush(surface);
    const std::uint8_t* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    // Cairo may pad its rows, so they are copied one by one into rows without gaps, as smear and
    // the atlas bitmap expect.
    result.pixels.resize(std::size_t(result.width) * result.height);
    for (int y = 0; y < result.height; ++y)
        std::copy_n(rows + std::size_t(y) * stride, result.width,
                    result.pixels.data() + std::size_t(y) * result.width);
    cairo_surface_destroy(surface);
    // Two passes of half the radius come close to a soft round brush.
    if (const int radius = int(std::ceil(key.blur / 2)); key.blur > 0)
        for (int pass = 0; pass < 2; ++pass) {
            smear(result.pixels, result.height, result.width, result.width, 1, radius);
            // Columns: there are `width` lines, each starts one pixel further, and its pixels lie
            // a whole row apart.
            smear(result.pixels, result.width, 1, result.height, result.width, radius);
        }
    return result;
}

/// The pixels that a letter may touch, as upper left corner and size.
Rect extentsOf(const GlyphKey& key) {
    // Without given extents the recording surface has no bounds, so nothing is cut off before its
    // size is known.
    cairo_surface_t* surface = cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr);
    cairo_t* context = cairo_create(surface);
    drawGlyph(context, key, Vec2(0));
    cairo_destroy(context);
    double x = 0, y = 0, width = 0, height = 0;
    cairo_recording_surface_ink_extents(surface, &x, &y, &width, &height);
    cairo_surface_destroy(surface);
    // A blank leaves no ink; its empty size makes `at` keep a picture without a texture.
    if (width <= 0 || height <= 0) return {};
    // Each of the two smearing passes reaches ceil(blur / 2) further: a blur of 3 needs 2 * 2 + 1
    // = 5 pixels on each side, margin included.
    const double reach = 2 * std::ceil(key.blur / 2) + margin;
    const Vec2 low(std::floor(x - reach), std::floor(y - reach));
    return {low, Vec2(std::ceil(x + width + reach), std::ceil(y + height + reach)) - low};
}

}  // namespace

std::size_t GlyphStore::Hash::operator()(const GlyphKey& key) const {
    std::size_t hash = std::hash<void*>()(key.face);
    for (float part : {float(key.glyph), key.size, key.shift, key.outline, key.blur})
        hash = hash * 1000003 ^ std::hash<float>()(part);
    return hash;
}

const GlyphPicture& GlyphStore::at(const GlyphKey& key) {
    if (auto found = pictures_.find(key); found != pictures_.end()) return *found->second;
    auto picture = std::make_unique<GlyphPicture>();
    const Rect extents = extentsOf(key);
    if (extents.size.x > 0) {
        const GlyphCoverage coverage = cover(key, extents.min, extents.size);
        // The new picture isn't in the map yet, so it survives the emptying and is the first to be
        // counted again.
        if (pixels_ + coverage.pixels.size() > mostPixels) letGo();
        pixels_ += coverage.pixels.size();
        Bitmap bitmap(coverage.width, coverage.height);
        // Four bytes for each pixel, all set to the coverage: white, already multiplied by its
        // alpha.
        for (std::size_t i = 0; i < bitmap.pixels.size(); ++i) bitmap.pixels[i] = coverage.pixels[i / 4];
        *picture = {graphics().pictures.atlas.add(bitmap), extents.min, extents.size};
    }
    return *(pictures_[key] = std::move(picture));
}

void GlyphStore::rest() {
    if (graphics().pictures.atlas.isScattered()) letGo();
}

// References that `at` returned are dead after this. TextElement compares the generation at each
// draw and builds its triangles anew.
void GlyphStore::letGo() {
    pictures_.clear();
    pixels_ = 0;
    ++generation_;
}

}  // namespace engine
