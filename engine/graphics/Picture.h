#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/graphics/pictures/PictureSource.h"

namespace engine {

/// Which drawing of a picture is wanted.
struct PictureVersion {
    int width = 0, height = 0;  // of the whole picture, in pixels
    bool isGrey = false;
    bool isRepeated = false;  // goes on beyond its edges, again and again

    bool operator==(const PictureVersion&) const = default;
};

/// One drawing of a picture, without its clear margins.
struct PictureSheet {
    PictureVersion version;
    TexturePart texture;
    Rect covered{{0, 0}, {1, 1}};  // what the texture shows of the whole picture, y up
    bool isOpaque = false;
    std::size_t bytes = 0;
    long lastUsed = 0;  // frame
};

/// Something to be shown, drawn sharp at whatever size that is: "pictures/animals/cow.svg", or one
/// named group of a drawing, placed as in the whole, "pictures/mascots/wobbin.svg#armLeft"; PNG and
/// JPEG files too. Painter.h has the ways to draw it.
class Picture : public std::enable_shared_from_this<Picture> {
public:
    /// None, and a line in the log, where there is no such file or it holds no picture.
    static std::shared_ptr<Picture> load(const std::string& path);
    /// Made while the app runs.
    static std::shared_ptr<Picture> fromBitmap(Bitmap bitmap, const std::string& name = {});
    static std::shared_ptr<Picture> fromDrawing(std::string svg, const std::string& name = {});
    static std::shared_ptr<Picture> fromGradient(const Gradient& gradient, Vec2 size = Vec2(100));
    /// Shows whatever is in the texture, such as what a camera sees.
    static std::shared_ptr<Picture> fromTexture(const TexturePart& texture, Vec2 size);

    Picture(std::string path, std::shared_ptr<const PictureSource> source);
    ~Picture();

    const std::string& path() const { return path_; }
    /// The file's name without folder and ending.
    std::string name() const;
    /// In its own units; in a file of pixels that is one each.
    Vec2 size() const { return size_; }
    /// What keeps its width when it is stretched.
    Border border{};
    /// Its pixels. It is drawn anew each time.
    Bitmap pixels(int width, int height) const;

private:
    friend class PictureStore;

    /// A size that was asked for and isn't there.
    struct Miss {
        PictureVersion version;
        long since, last;  // frames
    };

    std::string path_;
    std::shared_ptr<const PictureSource> source_;  // none for a texture
    Vec2 size_{0};
    std::vector<PictureSheet> sheets_;
    std::vector<Miss> misses_;
    long lastDrawn_ = -1000;  // frame
    bool isBroken_ = false;
};

}  // namespace engine
