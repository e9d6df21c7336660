/*
 * Provides the sources that pictures are drawn from: SVG files and text, bitmap files, bitmaps in
 * memory and gradients. The functions at the end choose the class. Its constructor settles the
 * size, and throws when a file or drawing yields none; the pixels are made in `draw`, at the size
 * asked for. Drawings are measured from their first tag alone and parsed when they are drawn.
 * Those from files pass through one shared shelf, which lends out parsed drawings behind a mutex.
 */
#include "engine/graphics/pictures/PictureSource.h"

#include <cairo/cairo.h>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <fstream>
#include <list>
#include <mutex>
#include <sstream>
#include <stdexcept>

#include "engine/core/GObjectPointer.h"
#include "engine/core/ReadFile.h"
#include "engine/graphics/pictures/BitmapFiles.h"

namespace engine {

namespace {

using Drawing = GObjectPointer<RsvgHandle>;

Drawing parse(const std::string& svg) {
    GError* error = nullptr;
    Drawing drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (drawing) return drawing;
    const std::string message = error->message;
    g_clear_error(&error);
    throw std::runtime_error(message);
}

/// Keeps the drawings that were used last: the parts of a figure come from one file, one after the
/// other. A drawing is lent to one thread at a time.
class DrawingShelf {
public:
    // Moves the drawing off the shelf, so no other thread can find it meanwhile; one that wants
    // the same file parses its own. Reading and parsing happen outside the lock, so a slow file
    // doesn't hold up the others.
    Drawing take(const std::filesystem::path& file) {
        {
            std::lock_guard lock(mutex_);
            auto found = std::find_if(shelf_.begin(), shelf_.end(), [&](auto& d) { return d.first == file; });
            if (found != shelf_.end()) {
                Drawing drawing = std::move(found->second);
                shelf_.erase(found);
                return drawing;
            }
        }
        const auto svg = readFile(file);
        if (!svg) throw std::runtime_error("it can't be read");
        return parse(*svg);
    }
    void giveBack(const std::filesystem::path& file, Drawing drawing) {
        std::lock_guard lock(mutex_);
        // Newest in front, so a seventh pushes out the one given back longest ago. A file can be
        // here twice, when two threads had each parsed it.
        shelf_.emplace_front(file, std::move(drawing));
        if (shelf_.size() > mostKept) shelf_.pop_back();
    }

private:
    static constexpr std::size_t mostKept = 6;
    std::mutex mutex_;
    std::list<std::pair<std::filesystem::path, Drawing>> shelf_;
};

DrawingShelf& drawingShelf() {
    static DrawingShelf shelf;
    return shelf;
}

/// The number that begins a measure such as "128px"; 0 for a share ("100%") or none.
float measure(const std::string& text) {
    const float number = std::strtof(text.c_str(), nullptr);
    return text.find('%') == text.npos ? number : 0;
}

// The value between the quotes, or nothing when the attribute isn't there. A name must follow a
// space, so looking for "width" passes over "data-width".
std::string attribute(const std::string& tag, const std::string& name) {
    for (std::size_t at = 0; (at = tag.find(name, at)) != tag.npos; at += name.size()) {
        if (at == 0 || !std::isspace(static_cast<unsigned char>(tag[at - 1]))) continue;
        const auto equals = tag.find_first_not_of(" \t\r\n", at + name.size());
        if (equals == tag.npos || tag[equals] != '=') continue;
        const auto open = tag.find_first_of("\"'", equals);
        if (open == tag.npos) return {};
        // Ends at the same kind of quote that opened it, so the other kind may stand inside.
        return tag.substr(open + 1, tag.find(tag[open], open + 1) - open - 1);
    }
    return {};
}

/// From the drawing's first tag alone: to parse it all takes a thousand times as long.
struct Measures {
    Vec2 size{0};
    Border border{};
    bool isSmooth = false;

    explicit Measures(const std::string& svg) {
        auto start = svg.find("<svg");
        // For a root tag with a namespace prefix, used only if there is no plain one. Starting at
        // the colon is enough, as only attributes are read from it.
        if (const auto prefixed = svg.find(":svg"); start == svg.npos && prefixed != svg.npos)
            start = prefixed;
        const auto end = start == svg.npos ? start : svg.find('>', start);
        if (end == svg.npos) throw std::runtime_error("it is not an SVG drawing");
        const std::string tag = svg.substr(start, end - start);

        isSmooth = attribute(tag, "data-smooth") == "true";
        std::istringstream widths(attribute(tag, "data-border"));
        // Numbers that are missing leave their sides at 0.
        for (float& width : border) widths >> width;
        std::string box = attribute(tag, "viewBox");
        std::replace(box.begin(), box.end(), ',', ' ');
        std::istringstream numbers(box);
        float left, top;
        // The viewBox comes first because it gives the units that the drawing is made in. Width
        // and height stand in for it, and a share such as "100%" counts as 0, which is refused
        // below.
        if (!(numbers >> left >> top >> size.x >> size.y))
            size = {measure(attribute(tag, "width")), measure(attribute(tag, "height"))};
        if (size.x <= 0 || size.y <= 0) throw std::runtime_error("the drawing does not say how large it is");
    }
};

/// Stretched, where the shape isn't the drawing's own.
Bitmap render(RsvgHandle& drawing, const std::string& group, Vec2 size, int width, int height) {
    // Starts as all zeros, which is transparent, so what the drawing doesn't cover stays clear.
    Bitmap bitmap(width, height);
    cairo_surface_t* surface = cairo_image_surface_create_for_data(bitmap.pixels.data(), CAIRO_FORMAT_ARGB32,
                                                                   width, height, width * 4);
    cairo_t* context = cairo_create(surface);
    // The area below keeps the drawing's own shape, so the stretching is left to this scale: 64 by
    // 32 drawn at 128 by 128 is scaled by 2 and 4.
    cairo_scale(context, double(width) / double(size.x), double(height) / double(size.y));
    const RsvgRectangle area{0, 0, size.x, size.y};
    GError* error = nullptr;
    const bool isDrawn =
        group.empty() ? rsvg_handle_render_document(&drawing, context, &area, &error)
                      : rsvg_handle_render_layer(&drawing, context, ("#" + group).c_str(), &area, &error);
    cairo_destroy(context);
    // Ends cairo's hold on the pixels before they are changed directly below.
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    if (!isDrawn) {
        const std::string message = error ? error->message : "it can't be drawn";
        g_clear_error(&error);
        throw std::runtime_error(message);
    }
    // On little-endian processors cairo's bytes run blue, green, red, alpha, and a Bitmap wants
    // red first. Both have alpha multiplied in, so a swap is enough.
    for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4)
        std::swap(bitmap.pixels[i], bitmap.pixels[i + 2]);
    return bitmap;
}

class Drawn : public PictureSource {
protected:
    void take(const std::string& svg) {
        const Measures measures(svg);
        size_ = measures.size;
        border_ = measures.border;
        hasNoFinerDetail_ = measures.isSmooth;
    }
};

class DrawingFile : public Drawn {
public:
    DrawingFile(std::filesystem::path file, std::string group)
        : file_(std::move(file)), group_(std::move(group)) {
        std::ifstream in(file_, std::ios::binary);
        // The first tag has to end within these 4096 bytes, or `take` throws. A file that can't be
        // opened yields no bytes and ends the same way.
        std::string start(4096, '\0');
        in.read(start.data(), std::streamsize(start.size()));
        start.resize(std::size_t(in.gcount()));
        take(start);
    }
    Bitmap draw(int width, int height) const override {
        Drawing drawing = drawingShelf().take(file_);
        Bitmap bitmap = render(*drawing, group_, size_, width, height);
        // Not reached when `render` throws, so a drawing that failed isn't put back on the shelf.
        drawingShelf().giveBack(file_, std::move(drawing));
        return bitmap;
    }

private:
    std::filesystem::path file_;
    std::string group_;
};

class DrawingText : public Drawn {
public:
    explicit DrawingText(std::string svg) : svg_(std::move(svg)) { take(svg_); }
    Bitmap draw(int width, int height) const override {
        // Parsed anew for each call; the temporary drawing lives until `render` has returned.
        return render(*parse(svg_), {}, size_, width, height);
    }

private:
    std::string svg_;
};

// Takes the bitmap by value, so one that already has the right size is moved through without
// copying its pixels.
Bitmap fitted(Bitmap bitmap, int width, int height) {
    return width == bitmap.width && height == bitmap.height ? std::move(bitmap)
                                                            : resized(bitmap, width, height);
}

class BitmapFile : public PictureSource {
public:
    explicit BitmapFile(std::filesystem::path file) : file_(std::move(file)) {
        int width = 0, height = 0;
        // Asks for the measures only; the pixels are decoded at each `draw`.
        if (!gdk_pixbuf_get_file_info(file_.c_str(), &width, &height))
            throw std::runtime_error("it is no picture that can be read");
        size_ = {width, height};
        hasNoFinerDetail_ = true;
    }
    Bitmap draw(int width, int height) const override { return fitted(readBitmapFile(file_), width, height); }

private:
    std::filesystem::path file_;
};

class BitmapInMemory : public PictureSource {
public:
    explicit BitmapInMemory(Bitmap bitmap) : bitmap_(std::move(bitmap)) {
        size_ = {bitmap_.width, bitmap_.height};
        hasNoFinerDetail_ = true;
    }
    // Passes a copy, since the original must remain for later calls.
    Bitmap draw(int width, int height) const override { return fitted(bitmap_, width, height); }

private:
    Bitmap bitmap_;
};

class DrawnGradient : public PictureSource {
public:
    DrawnGradient(Gradient gradient, Vec2 size) : gradient_(std::move(gradient)) { size_ = size; }
    Bitmap draw(int width, int height) const override {
        Bitmap bitmap(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                // Bitmap rows run down and the gradient's y runs up. Adding a half takes the
                // middle of the pixel: in a 4 by 4 picture the top left one is at (0.125, 0.875).
                const Vec2 point = (Vec2(x, height - 1 - y) + 0.5f) / Vec2(width, height);
                bitmap.setColor(x, y, gradient_.at(point));
            }
        return bitmap;
    }

private:
    Gradient gradient_;
};

}  // namespace

std::shared_ptr<const PictureSource> PictureSource::open(const std::filesystem::path& file,
                                                         const std::string& group) {
    // The extension alone decides, not the contents; `group` matters only for drawings.
    if (file.extension() == ".svg") return std::make_shared<DrawingFile>(file, group);
    return std::make_shared<BitmapFile>(file);
}

std::shared_ptr<const PictureSource> PictureSource::ofDrawing(std::string svg) {
    return std::make_shared<DrawingText>(std::move(svg));
}

std::shared_ptr<const PictureSource> PictureSource::ofBitmap(Bitmap bitmap) {
    return std::make_shared<BitmapInMemory>(std::move(bitmap));
}

std::shared_ptr<const PictureSource> PictureSource::ofGradient(Gradient gradient, Vec2 size) {
    return std::make_shared<DrawnGradient>(std::move(gradient), size);
}

}  // namespace engine
