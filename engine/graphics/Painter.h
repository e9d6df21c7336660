#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Changes.h"
#include "engine/graphics/pictures/PictureStore.h"
#include "engine/graphics/shapes/CornerStore.h"

namespace engine {

struct BoxLook;

/// A corner of a triangle: where in the world, where in the texture, and what colour.
struct Vertex {
    Vec3 position{0};
    Vec2 uv{0};
    std::uint32_t color = 0xFFFFFFFF;  // see `packed`
};

/// As vertices carry it: one byte each, multiplied by alpha.
std::uint32_t packed(const Color& color);

enum class Blend {
    Normal,
    Additive,
    None,  // for what has no clear parts: cheaper on large areas
};

/// How a picture is drawn.
struct PictureLook {
    Color color;
    bool flipX = false, flipY = false;
    bool isGrey = false;  // its grey tones are multiplied by the colour
    Blend blend = Blend::Normal;
};

/// What part of a picture is shown first as its fill grows.
enum class FillFrom { Left, Right, Bottom, Top, Clockwise, Counterclockwise };

/// Keeps what is drawn to a place on the screen. Points are pixels, y up.
struct Clip {
    Rect area;
    /// Within the area also to a shape: `toShape` takes a pixel to the shape's space, in which it is
    /// a rectangle about (0, 0) with round corners, all in pixels; and to the alpha of a picture on it.
    bool hasShape = false;
    glm::mat3x2 toShape{1};
    Vec2 halfSize{0};
    float cornerRadius = 0;
    TexturePart picture;

    bool operator==(const Clip& other) const;
};

/// Draws textured triangles in the order in which they come, in as few calls as it can: what doesn't
/// touch anything drawn in between joins those that look alike. Nothing reaches the screen before `end`.
class Painter {
public:
    explicit Painter(TextureAtlas& atlas);
    ~Painter();

    /// From here on triangles go through this view, which fills that many pixels of the present
    /// framebuffer from `corner` on.
    void begin(const Mat4& viewProjection, Vec2 pixels, Vec2 corner = Vec2(0));
    /// Forgets what was drawn since `begin`.
    void restart();
    /// Paints on the `background`, where there is one. With `changes`, which must know the frame that is
    /// there already, only what differs from that.
    void end(const std::optional<Color>& background, Changes* changes = nullptr);
    /// From here on; none: the whole view.
    void setClip(const Clip* clip);
    /// Keeps to an area, within `outer` too. Of two shapes one in the other only the inner one counts,
    /// and the box around the outer one.
    Clip clipTo(const Mat4& place, const Rect& area, float cornerRadius,
                const std::shared_ptr<Picture>& shape, const Clip* outer);

    // Shapes. `place` takes the space of `area` to the world.

    void triangles(const TexturePart& texture, std::span<const Vertex> vertices,
                   std::span<const std::uint16_t> indices, Blend blend = Blend::Normal);
    void quad(const TexturePart& texture, const Mat4& place, const Rect& area, const Color& color,
              Blend blend = Blend::Normal);

    // Pictures, sharp at whatever size they come out. None: plain colour.

    void picture(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area,
                 const PictureLook& look = {});
    /// Only a share of it, from 0 to 1. Round fills begin at `startAngle`, in degrees clockwise from the top.
    void filled(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area, FillFrom from,
                float amount, const PictureLook& look = {}, float startAngle = 0);
    /// Its border keeps its size, the rest stretches between. `unit` is how long one unit of the
    /// picture is in the space of `area`.
    void sliced(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area, float unit,
                const PictureLook& look = {});
    /// Side by side from the lower left corner on, each `tile` large.
    void tiled(const std::shared_ptr<Picture>& picture, const Mat4& place, const Rect& area, Vec2 tile,
               const PictureLook& look = {});

    /// For meshes with places of their own in a picture: all of it, margins included.
    TexturePart wholeTexture(const std::shared_ptr<Picture>& picture, const PictureLook& look);

    /// A rectangle with round corners, gradient, border and shadow; see RoundedBox.h.
    /// `tint` multiplies all of its colours, and so does the alpha of `color`.
    void box(const Mat4& place, const Rect& area, const Color& color, const BoxLook& look,
             const Color& tint = {});

    // The view.

    /// How many pixels a vector in the world covers on the screen.
    Vec2 toPixels(Vec3 vector) const { return {glm::dot(pixelsX_, vector), glm::dot(pixelsY_, vector)}; }
    /// Where a point in the world comes out, from the lower left corner of the view.
    Vec2 pixelAt(Vec3 point) const { return originPixel_ + toPixels(point); }
    /// How large an area comes out, in pixels along its own sides.
    Vec2 sizeInPixels(const Mat4& place, Vec2 size) const;
    /// Whether any of it is in view.
    bool sees(const Mat4& place, const Rect& area) const;

    /// The pictures that weren't ready, and so are missing from what was drawn since `begin`.
    std::vector<PictureWish>& missing() { return missing_; }
    /// While true nothing is drawn: drawables are only asked for the pictures that they'll show.
    bool isRehearsal = false;

    int callsLastFrame() const { return callsLastFrame_; }

    /// Lets go of all corners.
    void rest() { corners_.letGo(); }

private:
    /// What it covers in the view, from -1 to 1.
    struct Extent {
        Vec2 low{2}, high{-2};
        void enclose(const Extent& other) {
            low = glm::min(low, other.low);
            high = glm::max(high, other.high);
        }
        bool touches(const Extent& other) const {
            return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y &&
                   other.low.y < high.y;
        }
    };
    /// Triangles that are drawn in one call.
    struct Batch {
        std::shared_ptr<const Texture> texture;
        Blend blend = Blend::Normal;
        int clip = 0;
        std::vector<std::uint32_t> indices;
        std::vector<Extent> parts;
        std::vector<Changes::Mark> marks;  // of the parts
        Extent whole;

        bool isUnder(const Extent& extent) const;
    };
    struct Program {
        unsigned id = 0;
        int view = -1, toShape = -1, shape = -1, shapeUv = -1;
        void build(const char* fragmentShader);
    };
    Extent extentOf(Vec3 low, Vec3 high) const;
    Batch& batchFor(const TexturePart& texture, Blend blend, const Extent& extent);
    const PictureSheet* sheetOf(const std::shared_ptr<Picture>& picture, Vec2 pixels, const PictureLook& look,
                                bool isRepeated = false);
    void piece(const PictureSheet& sheet, const Mat4& place, const Rect& area, const Rect& source,
               const PictureLook& look);
    void sector(const PictureSheet& sheet, const Mat4& place, const Rect& area, float from, float to,
                const PictureLook& look);
    void boxPart(const CornerTexture& corner, float pixel, const Mat4& place, const Rect& area,
                 const Color& upper, const Color& lower, bool hasMiddle);
    void upload();
    void use(const Clip& clip, const Rect& within);
    const std::vector<Rect>& findChanges(Changes& changes, const Color& background) const;
    void paint(const Rect& area, const std::optional<Color>& background);

    Program plain_, clipped_;
    unsigned vertexArray_ = 0, vertexBuffer_ = 0, indexBuffer_ = 0;
    std::shared_ptr<const Texture> white_;
    CornerStore corners_;

    Mat4 view_{1};
    Vec2 viewPixels_{1}, viewCorner_{0};
    Vec3 pixelsX_{0}, pixelsY_{0};
    Vec2 originPixel_{0};

    std::vector<Vertex> vertices_;
    std::vector<std::uint32_t> indices_;
    std::vector<Batch> batches_;  // those behind `batchCount_` keep their memory for later
    std::size_t batchCount_ = 0;
    std::vector<Clip> clips_;
    int clip_ = 0;
    std::vector<PictureWish> missing_;
    int callsLastFrame_ = 0;
};

}  // namespace engine
