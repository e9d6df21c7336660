#pragma once

#include <array>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/graphics/Texture.h"
#include "engine/graphics/pictures/Gradient.h"

namespace engine {

/// What keeps its width when a picture is stretched: left, bottom, right and top, in the picture's units.
using Border = std::array<float, 4>;

/// What a picture is drawn from, in any size and on any thread.
class PictureSource {
public:
    /// An SVG drawing, or one group of it by its id, or a PNG or JPEG file. Only its measures are
    /// read now. Throws a std::runtime_error that says what is wrong with the file.
    static std::shared_ptr<const PictureSource> open(const std::filesystem::path& file,
                                                     const std::string& group = {});
    static std::shared_ptr<const PictureSource> ofDrawing(std::string svg);
    static std::shared_ptr<const PictureSource> ofBitmap(Bitmap bitmap);
    static std::shared_ptr<const PictureSource> ofGradient(Gradient gradient, Vec2 size);

    virtual ~PictureSource() = default;
    /// In its own units.
    Vec2 size() const { return size_; }
    /// As the first tag of an SVG drawing gives it: data-border="20 20 20 20".
    const Border& border() const { return border_; }
    /// Whether a drawing larger than its own size shows no more: a file of pixels, or a drawing without
    /// edges, such as a sky, whose first tag says data-smooth="true".
    bool hasNoFinerDetail() const { return hasNoFinerDetail_; }
    /// The whole picture.
    virtual Bitmap draw(int width, int height) const = 0;

protected:
    Vec2 size_{0};
    Border border_{};
    bool hasNoFinerDetail_ = false;
};

}  // namespace engine
