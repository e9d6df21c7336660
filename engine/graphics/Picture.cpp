#include "engine/graphics/Picture.h"

#include <cairo/cairo.h>
#include <librsvg/rsvg.h>

#include <cmath>
#include <filesystem>

#include "engine/assets/Assets.h"

namespace engine {

namespace {

std::string fileOf(const std::string& path) { return path.substr(0, path.find('#')); }

std::shared_ptr<RsvgHandle> openDrawing(const std::string& path) {
    const auto file = assets().find(fileOf(path));
    GError* error = nullptr;
    std::shared_ptr<RsvgHandle> drawing(file ? rsvg_handle_new_from_file(file->c_str(), &error) : nullptr,
                                        [](RsvgHandle* handle) {
                                            if (handle) g_object_unref(handle);
                                        });
    g_clear_error(&error);
    return drawing;
}

}  // namespace

std::shared_ptr<Picture> Picture::load(const std::string& path) {
    return assets().shared<Picture>(path, [&]() -> std::shared_ptr<Picture> {
        auto drawing = openDrawing(path);
        if (!drawing) return nullptr;
        auto picture = std::make_shared<Picture>();
        picture->path_ = path;
        gboolean hasBox = false;
        RsvgRectangle box{};
        rsvg_handle_get_intrinsic_dimensions(drawing.get(), nullptr, nullptr, nullptr, nullptr, &hasBox,
                                             &box);
        picture->size_ = hasBox ? Vec2(box.width, box.height) : Vec2(100);
        return picture;
    });
}

std::string Picture::name() const { return std::filesystem::path(fileOf(path_)).stem(); }

TexturePart Picture::at(Vec2 pixels) {
    const int width = std::max(1, int(std::ceil(pixels.x))), height = std::max(1, int(std::ceil(pixels.y)));
    TexturePart& part = drawn_[{width, height}];
    if (part.texture) return part;
    Bitmap bitmap(width, height);
    cairo_surface_t* surface = cairo_image_surface_create_for_data(bitmap.pixels.data(), CAIRO_FORMAT_ARGB32,
                                                                   width, height, width * 4);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle area{0, 0, double(width), double(height)};
    rsvg_handle_render_document(openDrawing(path_).get(), context, &area, nullptr);
    cairo_destroy(context);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4)
        std::swap(bitmap.pixels[i], bitmap.pixels[i + 2]);
    part.texture = std::make_shared<Texture>(bitmap);
    return part;
}

}  // namespace engine
