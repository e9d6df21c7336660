#pragma once

#include <memory>
#include <string>

#include "engine/core/Service.h"
#include "engine/graphics/Painter.h"

struct SDL_Window;

namespace engine {

class Camera;
class Canvas;
class SceneObject;

/// The window, or a place in memory that stands for it, and the drawing of each frame.
class Graphics : public Service<Graphics> {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;
        bool hasWindow = true;
    };

    explicit Graphics(const Options& options);
    ~Graphics();

    /// In pixels.
    Vec2 screenSize() const { return {width_, height_}; }
    void resize(int width, int height);
    /// Of the first camera.
    float pixelsPerWorldUnit() const;
    /// None while no scene has one.
    Camera* mainCamera() const;

    void draw();
    /// What the last frame looks like.
    Bitmap read() const;
    /// Puts the frame into the window.
    void show();

    SDL_Window* window() const { return window_; }

private:
    void gather(SceneObject& object, const Canvas* canvas);

    int width_, height_;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    unsigned framebuffer_ = 0;
    std::shared_ptr<Texture> picture_;
    std::unique_ptr<Painter> painter_;
    struct Item;
    std::vector<Item> items_;
};

inline Graphics& graphics() { return Graphics::current(); }

/// Writes the picture without its alpha; false when the file can't be written.
bool writePng(const Bitmap& bitmap, const std::string& path);

}  // namespace engine
