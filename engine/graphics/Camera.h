#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Component.h"

namespace engine {

/// Looks at the world straight on, without perspective, and shows it on the screen or in a picture.
class Camera : public Component {
public:
    float size = 5;        // half the visible height, in world units
    float leastWidth = 0;  // in world units; on a narrower screen it sees more above and below instead
    Color background = {0.93f, 0.95f, 0.97f, 1};
    int order = 0;       // cameras of lower order draw first
    bool clears = true;  // paints the background before it draws
    /// Where on the screen: shares of it, from the lower left corner.
    Rect viewport{{0, 0}, {1, 1}};
    /// In pixels. Set it to have the camera draw into `picture()` instead of onto the screen.
    Vec2 textureSize{0};
    /// Each time, when everything stands where it will be seen.
    Event<> onBeforeRender;

    bool drawsIntoPicture() const { return textureSize.x > 0 && textureSize.y > 0; }
    /// What it sees, for an image or sprite to show: it changes with every frame that is drawn.
    std::shared_ptr<Picture> picture();
    /// Draws into its picture now, switched on or not.
    void render();
    /// The pixels of its picture.
    Bitmap read();

    /// What it covers of the screen, or its picture, in pixels.
    Rect screenArea() const;
    /// Width by height of what it shows.
    float aspect() const;
    Vec2 visibleSize() const { return visibleSize(aspect()); }
    /// The same if it had another shape.
    Vec2 visibleSize(float aspect) const;
    Mat4 viewProjection() const;
    /// Screen points are in pixels from the lower left corner.
    Vec3 toWorld(Vec2 screen, float worldZ = 0) const;
    Vec2 toScreen(Vec3 worldPoint) const;

    void onEnable() override;
    void onDisable() override;

    FIELDS(size, leastWidth, background, order, clears, viewport, textureSize, onBeforeRender)
    OPERATIONS(render)

private:
    friend class Graphics;
    RenderTarget& target();

    std::unique_ptr<RenderTarget> target_;
    std::shared_ptr<Picture> picture_;
};

}  // namespace engine
