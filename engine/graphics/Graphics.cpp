#include "engine/graphics/Graphics.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <cairo/cairo.h>

#include <algorithm>
#include <stdexcept>
#include <tuple>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawable.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

namespace engine {

struct Graphics::Item {
    int order;
    bool isOnCanvas;
    float depth;
    Drawable* drawable;
};

Graphics::Graphics(const Options& options) : width_(options.width), height_(options.height) {
    if (!options.hasWindow) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(std::string("there is no display: ") + SDL_GetError());
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width_,
                               height_, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    if (!context_) throw std::runtime_error(std::string("there is no OpenGL: ") + SDL_GetError());
    glGenFramebuffers(1, &framebuffer_);
    painter_ = std::make_unique<Painter>();
    resize(width_, height_);
}

Graphics::~Graphics() {
    painter_.reset();
    picture_.reset();
    glDeleteFramebuffers(1, &framebuffer_);
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Graphics::resize(int width, int height) {
    width_ = std::max(width, 1);
    height_ = std::max(height, 1);
    picture_ = std::make_shared<Texture>(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture_->id(), 0);
}

Camera* Graphics::mainCamera() const { return world().find<Camera>(); }

float Graphics::pixelsPerWorldUnit() const {
    const Camera* camera = mainCamera();
    return camera ? float(height_) / (2 * camera->size) : 1;
}

void Graphics::gather(SceneObject& object, const Canvas* canvas) {
    if (!object.isActiveInTree()) return;
    if (const Canvas* own = object.get<Canvas>()) canvas = own;
    for (auto& component : object.components())
        if (auto* drawable = dynamic_cast<Drawable*>(component.get());
            drawable && component->isActiveAndEnabled())
            items_.push_back(
                canvas ? Item{canvas->sortingOrder, true, 0, drawable}
                       : Item{drawable->sortingOrder, false, object.transform.position().z, drawable});
    for (auto& child : object.children()) gather(*child, canvas);
}

void Graphics::draw() {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glViewport(0, 0, width_, height_);
    auto cameras = world().findAll<Camera>();
    std::stable_sort(cameras.begin(), cameras.end(), [](auto* a, auto* b) { return a->order < b->order; });
    items_.clear();
    for (auto& scene : world().scenes()) gather(*scene, nullptr);
    std::stable_sort(items_.begin(), items_.end(), [](const Item& a, const Item& b) {
        return std::tuple(a.order, a.isOnCanvas, -a.depth) < std::tuple(b.order, b.isOnCanvas, -b.depth);
    });
    for (Camera* camera : cameras) {
        if (camera->clears) {
            const Color& c = camera->background;
            glClearColor(c.r, c.g, c.b, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        painter_->begin(camera->viewProjection());
        for (const Item& item : items_) item.drawable->draw(*painter_);
        painter_->end();
    }
}

void Graphics::show() {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(window_);
}

Bitmap Graphics::read() const {
    Bitmap upsideDown(width_, height_), picture(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.pixels.data());
    for (int y = 0; y < height_; ++y)
        std::copy_n(upsideDown.at(0, height_ - 1 - y), std::size_t(width_) * 4, picture.at(0, y));
    return picture;
}

bool writePng(const Bitmap& bitmap, const std::string& path) {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, bitmap.width, bitmap.height);
    std::uint8_t* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x) {
            const std::uint8_t* from = bitmap.at(x, y);
            std::uint8_t* to = rows + std::size_t(y) * stride + std::size_t(x) * 4;
            to[0] = from[2], to[1] = from[1], to[2] = from[0];
        }
    cairo_surface_mark_dirty(surface);
    const bool written = cairo_surface_write_to_png(surface, path.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return written;
}

}  // namespace engine
