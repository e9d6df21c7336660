/*
 * Reads picture files into Bitmaps, writes Bitmaps as PNG and scales them with cairo. A pixbuf
 * keeps its colours apart from alpha while a Bitmap has them multiplied, so both readers end in
 * toBitmap, which multiplies, and encodePng divides again when alpha is kept. Errors from
 * gdk-pixbuf end in `fail`, which throws.
 */
#include "engine/graphics/pictures/BitmapFiles.h"

#include <cairo/cairo.h>
#include <gdk-pixbuf/gdk-pixbuf.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/core/GObjectPointer.h"

namespace engine {

namespace {

using Pixbuf = GObjectPointer<GdkPixbuf>;

// Takes over the error and copies its text before freeing it. Null is allowed, for data that gave
// neither an error nor a picture.
[[noreturn]] void fail(GError* error) {
    const std::string message = error ? error->message : "it holds no picture";
    g_clear_error(&error);
    throw std::runtime_error(message);
}

/// Before any room is made for it: a small file may claim any size.
void refuseIfHuge(GdkPixbufLoader* loader, int width, int height, bool* isHuge) {
    constexpr std::int64_t mostPixels = 32 << 20;
    *isHuge = std::int64_t(width) * height > mostPixels;
    // A size of zero tells the loader to make no room for pixels; decodeBitmap looks at the flag
    // afterwards.
    if (*isHuge) gdk_pixbuf_loader_set_size(loader, 0, 0);
}

// Adding 127 rounds to the nearest: 100 at alpha 128 is 12927 / 255, so 50.
std::uint8_t multiplied(int color, int alpha) { return std::uint8_t((color * alpha + 127) / 255); }

Bitmap toBitmap(GdkPixbuf* from) {
    Bitmap bitmap(gdk_pixbuf_get_width(from), gdk_pixbuf_get_height(from));
    const int channels = gdk_pixbuf_get_n_channels(from);
    // Rows may be padded, so the next one is found by the stride and not by the width.
    const int stride = gdk_pixbuf_get_rowstride(from);
    const std::uint8_t* rows = gdk_pixbuf_read_pixels(from);
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x) {
            const std::uint8_t* pixel = rows + std::ptrdiff_t(y) * stride + std::ptrdiff_t(x) * channels;
            const std::uint8_t alpha = channels == 4 ? pixel[3] : 255;
            std::uint8_t* to = bitmap.at(x, y);
            for (int i = 0; i < 3; ++i) to[i] = multiplied(pixel[i], alpha);
            to[3] = alpha;
        }
    return bitmap;
}

// The surface borrows the pixels, so the bitmap has to outlive it.
cairo_surface_t* surfaceOf(const Bitmap& bitmap) {
    // The order of the colours makes no difference to what is done with it here.
    return cairo_image_surface_create_for_data(const_cast<std::uint8_t*>(bitmap.pixels.data()),
                                               CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height,
                                               bitmap.width * 4);
}

}  // namespace

Bitmap readBitmapFile(const std::string& path) {
    GError* error = nullptr;
    const Pixbuf pixels(gdk_pixbuf_new_from_file(path.c_str(), &error));
    if (!pixels) fail(error);
    return toBitmap(pixels.get());
}

Bitmap decodeBitmap(std::span<const std::uint8_t> file) {
    GError* error = nullptr;
    GObjectPointer<GdkPixbufLoader> loader(gdk_pixbuf_loader_new());
    bool isHuge = false;
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(refuseIfHuge), &isHuge);
    const bool isRead = gdk_pixbuf_loader_write(loader.get(), file.data(), file.size(), &error);
    // A loader must be closed even after a failed write. The error is passed only if the write
    // went well, so that the first one isn't overwritten.
    const bool isWhole = gdk_pixbuf_loader_close(loader.get(), isRead ? &error : nullptr);
    // Comes before the other checks, because stopping the loader may leave an error of its own
    // that would hide the real reason.
    if (isHuge) {
        g_clear_error(&error);
        throw std::runtime_error("it claims to be too large for a picture");
    }
    // The loader owns this pixbuf; toBitmap copies the pixels while the loader is still there.
    GdkPixbuf* pixels = isRead && isWhole ? gdk_pixbuf_loader_get_pixbuf(loader.get()) : nullptr;
    if (!pixels) fail(error);
    return toBitmap(pixels);
}

std::vector<std::uint8_t> encodePng(const Bitmap& bitmap, bool withAlpha) {
    const int channels = withAlpha ? 4 : 3;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(std::size_t(bitmap.width) * bitmap.height * channels);
    for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4) {
        const std::uint8_t* from = &bitmap.pixels[i];
        // At least 1, as it divides below: 64 at alpha 128 becomes 128 again. Without alpha, 255
        // leaves the colours multiplied, as if they lay on black.
        const int alpha = withAlpha ? std::max<int>(from[3], 1) : 255;
        for (int c = 0; c < 3; ++c)
            pixels.push_back(std::uint8_t(std::min(255, (from[c] * 255 + alpha / 2) / alpha)));
        if (withAlpha) pixels.push_back(from[3]);
    }
    // The pixbuf doesn't copy `pixels`, which is declared earlier and so is destroyed later.
    const Pixbuf picture(gdk_pixbuf_new_from_data(pixels.data(), GDK_COLORSPACE_RGB, withAlpha, 8,
                                                  bitmap.width, bitmap.height, bitmap.width * channels,
                                                  nullptr, nullptr));
    gchar* data = nullptr;
    gsize size = 0;
    GError* error = nullptr;
    if (!gdk_pixbuf_save_to_buffer(picture.get(), &data, &size, "png", &error, "compression", "3", nullptr))
        fail(error);
    std::vector<std::uint8_t> file(data, data + size);
    g_free(data);
    return file;
}

bool writePng(const Bitmap& bitmap, const std::string& path) {
    const auto file = encodePng(bitmap);
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    // Flushing brings out errors that buffering held back, and a file that didn't open fails here
    // too. An encoding error still throws.
    return bool(out.flush());
}

Bitmap resized(const Bitmap& bitmap, int width, int height) {
    Bitmap result(width, height);
    cairo_surface_t* from = surfaceOf(bitmap);
    cairo_surface_t* to = surfaceOf(result);
    cairo_t* context = cairo_create(to);
    cairo_scale(context, double(width) / bitmap.width, double(height) / bitmap.height);
    cairo_set_source_surface(context, from, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_GOOD);
    cairo_pattern_set_extend(cairo_get_source(context), CAIRO_EXTEND_PAD);  // edges stay as full as they are
    cairo_paint(context);
    cairo_destroy(context);
    cairo_surface_destroy(to);
    cairo_surface_destroy(from);
    return result;
}

}  // namespace engine
