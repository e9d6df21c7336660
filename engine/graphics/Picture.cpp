/*
 * Makes pictures from files, bitmaps, drawings, gradients and textures. All go through one
 * constructor, which enters the picture in the store of `graphics()`; the destructor takes it out.
 */
#include "engine/graphics/Picture.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/graphics/Graphics.h"

namespace engine {

std::shared_ptr<Picture> Picture::load(const std::string& path) {
    // The key includes the group, so two groups of one file are two pictures.
    return assets().shared<Picture>(path, [&]() -> std::shared_ptr<Picture> {
        const auto hash = path.find('#');
        const auto file = assets().find(path.substr(0, hash));
        try {
            // Thrown so that a missing file ends like an unreadable one: a line in the log and no
            // picture.
            if (!file) throw std::runtime_error("there is no such file");
            const std::string group = hash == path.npos ? "" : path.substr(hash + 1);
            return std::make_shared<Picture>(path, PictureSource::open(*file, group));
        } catch (const std::runtime_error& error) {
            logError("The picture {0} can't be shown: {1}", path, error.what());
            return nullptr;
        }
    });
}

std::shared_ptr<Picture> Picture::fromBitmap(Bitmap bitmap, const std::string& name) {
    return std::make_shared<Picture>(name, PictureSource::ofBitmap(std::move(bitmap)));
}

std::shared_ptr<Picture> Picture::fromDrawing(std::string svg, const std::string& name) {
    return std::make_shared<Picture>(name, PictureSource::ofDrawing(std::move(svg)));
}

std::shared_ptr<Picture> Picture::fromGradient(const Gradient& gradient, Vec2 size) {
    return std::make_shared<Picture>(std::string(), PictureSource::ofGradient(gradient, size));
}

std::shared_ptr<Picture> Picture::fromTexture(const TexturePart& texture, Vec2 size) {
    // Without a source the constructor leaves the size at 0, so it is set here, and the texture
    // becomes a ready sheet.
    auto picture = std::make_shared<Picture>(std::string(), nullptr);
    picture->size_ = size;
    picture->sheets_.push_back({.texture = texture});
    return picture;
}

// Members are set in the order of their declaration: `border` reads the parameter before it is
// moved away, `size_` the member after.
Picture::Picture(std::string path, std::shared_ptr<const PictureSource> source)
    : border(source ? source->border() : Border()),
      path_(std::move(path)),
      source_(std::move(source)),
      size_(source_ ? source_->size() : Vec2(0)) {
    graphics().pictures.add(*this);
}

Picture::~Picture() {
    // A picture may outlive the graphics.
    if (Graphics::exists()) graphics().pictures.remove(*this);
}

// The group goes first, or a dot or slash in it would change the name.
std::string Picture::name() const { return std::filesystem::path(path_.substr(0, path_.find('#'))).stem(); }

Bitmap Picture::pixels(int width, int height) const {
    return source_ ? source_->draw(width, height) : Bitmap();
}

}  // namespace engine
