#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Service.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/pictures/BitmapFiles.h"
#include "engine/graphics/pictures/PictureStore.h"

struct SDL_Window;

namespace engine {

class Camera;
class Canvas;
class Drawable;
class Mask;
class SceneObject;

/// The window, or a place in memory that stands for it, and the drawing of each frame.
class Graphics : public Service<Graphics> {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;  // 0: a window that suits the screen
        bool hasWindow = true;
        bool isFullscreen = false;
    };

    explicit Graphics(const Options& options);
    ~Graphics();

    /// In pixels.
    Vec2 screenSize() const { return {screen_->width(), screen_->height()}; }
    /// A window is followed by itself.
    void resize(int width, int height);
    /// Where a place in the window, from 0 to 1 with y up, is on the screen: a window that is wider than any
    /// scenery has a bar at each side.
    Vec2 toScreen(Vec2 shareOfWindow) const;
    /// The first one that shows the world on the screen. None while no scene has one.
    Camera* mainCamera() const;

    /// Has the pictures drawn in the background that a tree of objects will show once it is switched
    /// on or its scene let in. When the task is done, it can appear without a delay.
    Task<void> prepare(SceneObject& tree);

    /// Between two screens: gives back what only the last one needed.
    void rest();

    /// The present frame fades over that many seconds, and what is drawn from now on shows through.
    void fadeAway(float seconds);
    void passTime(float seconds);

    void draw();
    /// What the last frame looks like, or an area of it in pixels, y up.
    Bitmap read() const { return read({{0, 0}, screenSize()}); }
    Bitmap read(const Rect& area) const { return screen_->read(area); }
    /// Puts the frame into the window.
    void show();

    SDL_Window* window() const { return window_; }
    const Painter& painter() const { return *painter_; }

    PictureStore pictures;

private:
    friend class Camera;

    /// A drawable, and all that decides about its turn.
    struct Item {
        int order;
        bool isOnCanvas;
        float depth;
        int place;             // in the tree
        int mask;              // index into `masks_`, or -1
        const Camera* camera;  // the only one that sees it; none: all
        Drawable* drawable;

        bool operator<(const Item& other) const;
    };
    struct MaskInTree {
        const Mask* mask;
        int outer;
    };
    /// What a branch of the tree takes from the objects above.
    struct Surroundings {
        const Canvas* canvas = nullptr;
        int mask = -1;
    };

    void followWindow();
    void waitForLastFrame();
    void gather();
    void gather(SceneObject& object, Surroundings around);
    void render(Camera& camera);
    void draw(Camera& camera);
    void drawItems(const Camera& camera);
    void drawFading();
    void rehearse(SceneObject& object);

    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool followsWindow_ = false;
    int sideBar_ = 0;            // pixels
    void* lastFrame_ = nullptr;  // told when it is painted
    std::unique_ptr<RenderTarget> screen_;
    Changes changes_;  // of the screen
    std::unique_ptr<RenderTarget> fading_;
    float fadeLength_ = 0, fadeLeft_ = 0;  // seconds
    std::unique_ptr<Painter> painter_;

    std::vector<Camera*> cameras_;  // those switched on
    const Camera* drawing_ = nullptr;
    Camera* prepared_ = nullptr;  // stands for the main one while its scene is prepared
    std::vector<Item> items_;
    std::vector<MaskInTree> masks_;
    std::vector<Clip> clips_;  // of the masks, for the camera that draws
};

inline Graphics& graphics() { return Graphics::current(); }

}  // namespace engine
