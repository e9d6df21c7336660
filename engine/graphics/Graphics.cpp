/*
 * Owns the window and its OpenGL context, and turns the scenes into frames. `draw` gathers the
 * drawables and masks of every scene into flat lists, sorts the drawables and lets each camera run
 * through them. The painter collects what they draw and paints it into a `RenderTarget`, which
 * `show` later copies into the window. Whatever else touches the screen's target must call
 * `changes_.forget()`, since the painter may otherwise repaint only what differs from the last
 * frame. `prepare` runs through a tree in much the same way, but only to learn which pictures it
 * lacks.
 */
#include "engine/graphics/Graphics.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <tuple>

#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawable.h"
#include "engine/graphics/Mask.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

namespace engine {

namespace {

constexpr int leastWindowSide = 480;
constexpr float widestShape = 2.35f;  // what sceneries are drawn for

/// The system falls back on drivers that draw where nobody sees it.
bool showsWindows() {
    // The video subsystem must be running by now: before that SDL has no driver to name, and a
    // string can't be made from null.
    const std::string driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

/// Large, and with room for its frame beside whatever else the desktop shows all the time. Desktops that
/// enlarge everything count in points that are as large.
SDL_Point sizeThatSuitsTheScreen() {
    // With 1920x1040 usable points the height is the limit (1920 / 1.78 = 1080), so the window
    // gets 0.86 * 1040 = 894 by 1590.
    constexpr float share = 0.86f, shape = 16 / 9.f;
    SDL_Rect room{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &room);
    const float height = share * std::min(float(room.h), float(room.w) / shape);
    return {int(height * shape), int(height)};
}

}  // namespace

Graphics::Graphics(const Options& options) : followsWindow_(options.hasWindow) {
    // Room for large bitmaps goes back to the system as soon as they are textures.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_ARENA_MAX, 2);  // else every thread keeps room of its own
    if (!options.hasWindow) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(std::string("there is no display: ") + SDL_GetError());
    // Whoever sets SDL_VIDEODRIVER has chosen the driver, so even one that shows nothing is
    // accepted then.
    if (options.hasWindow && !std::getenv("SDL_VIDEODRIVER") && !showsWindows()) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("there is no display. \"./test play FILE\" plays without one");
    }
    // Has to come before the window is created, because SDL picks the window's pixel format by
    // these.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    // The window only shows what was drawn elsewhere.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
    const Uint32 shape = SDL_WINDOW_RESIZABLE | (options.isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    const SDL_Point size =
        options.width > 0 ? SDL_Point{options.width, options.height} : sizeThatSuitsTheScreen();
    // `context_` stays null whichever of the two steps fails, so that is all there is to check
    // afterwards.
    const auto open = [&] {
        window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                   size.x, size.y, SDL_WINDOW_OPENGL | shape | SDL_WINDOW_ALLOW_HIGHDPI);
        context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    };
    open();
    if (!context_ && options.hasWindow) {  // old graphics; the processor draws as well, if not as fast
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
        SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        open();
    }
    if (!context_)
        throw std::runtime_error(std::string("this computer's graphics can't do it (OpenGL ES 3): ") +
                                 SDL_GetError());
    if (options.hasWindow) SDL_SetWindowMinimumSize(window_, leastWindowSide, leastWindowSide);
    // The painter compiles shaders and creates buffers at once, so it needs the context that
    // `open` has made current.
    painter_ = std::make_unique<Painter>(pictures.atlas);
    resize(size.x, size.y);
}

// All that lives on the graphics side has to go before the context does. `pictures` is a member
// and outlives this body, so it is emptied by hand.
Graphics::~Graphics() {
    waitForLastFrame();
    pictures.clear();
    painter_.reset();
    fading_.reset();
    screen_.reset();
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// A side of 0 becomes 1, so there is always a target to draw into. The new one holds nothing yet,
// so the next frame must be painted whole.
void Graphics::resize(int width, int height) {
    screen_ = std::make_unique<RenderTarget>(std::max(width, 1), std::max(height, 1));
    changes_.forget();
}

void Graphics::rest() {
    if (!pictures.atlas.isScattered()) return;
    pictures.rest();
    painter_->rest();
}

void Graphics::followWindow() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    // A window of 3000x1000 has room for 2350 pixels of scenery: each bar gets (3000 - 2350) / 2 =
    // 325.
    sideBar_ = std::max(0, width - int(float(height) * widestShape)) / 2;
    width -= 2 * sideBar_;
    // A window without any area leaves the old screen as it is.
    if (width > 0 && height > 0 && Vec2(width, height) != screenSize()) resize(width, height);
}

// With bars of 325 beside a screen 2350 wide, a share of 0.5 gives 0.5 * 3000 - 325 = 1175, the
// middle. Places on a bar come out below 0 or beyond the width.
Vec2 Graphics::toScreen(Vec2 shareOfWindow) const {
    const Vec2 bar(sideBar_, 0);
    return shareOfWindow * (screenSize() + 2.f * bar) - bar;
}

/// Else the driver keeps room for dozens of frames at a time.
void Graphics::waitForLastFrame() {
    if (!lastFrame_) return;
    constexpr GLuint64 oneSecond = 1'000'000'000;  // in nanoseconds
    // The wait ends after a second even if the frame isn't done, so a stuck driver slows the
    // program but doesn't stop it.
    glClientWaitSync(GLsync(lastFrame_), GL_SYNC_FLUSH_COMMANDS_BIT, oneSecond);
    glDeleteSync(GLsync(lastFrame_));
    lastFrame_ = nullptr;
}

// `draw` keeps `cameras_` sorted, so among several on the screen the one with the lowest order is
// found.
Camera* Graphics::mainCamera() const {
    if (prepared_) return prepared_;
    for (Camera* camera : cameras_)
        if (!camera->drawsIntoPicture()) return camera;
    return nullptr;
}

// The order of drawing

bool Graphics::Item::operator<(const Item& other) const {
    // Depth is negated so that the larger z comes first. `place` differs for each item, so no two
    // are equal and an unstable sort still gives one fixed order.
    return std::tuple(order, isOnCanvas, -depth, place) <
           std::tuple(other.order, other.isOnCanvas, -other.depth, other.place);
}

void Graphics::gather() {
    items_.clear();
    masks_.clear();
    for (auto& scene : world().scenes()) gather(*scene, {});
    if (!std::is_sorted(items_.begin(), items_.end())) std::sort(items_.begin(), items_.end());
}

// `around` is a copy: what an object changes in it reaches its children but not its siblings.
void Graphics::gather(SceneObject& object, Surroundings around) {
    static const ClassInfo& canvasClass = ClassInfo::of(typeid(Canvas));
    static const ClassInfo& maskClass = ClassInfo::of(typeid(Mask));
    if (!object.isActiveInTree()) return;
    const Mask* mask = nullptr;
    // A pass of its own, so that a canvas counts for the drawables listed before it on the same
    // object. A canvas further in replaces the outer one.
    for (auto& component : object.components()) {
        if (!component->isActiveAndEnabled()) continue;
        if (&component->classInfo() == &canvasClass) around.canvas = static_cast<Canvas*>(component.get());
        if (&component->classInfo() == &maskClass) mask = static_cast<Mask*>(component.get());
    }
    for (auto& component : object.components()) {
        if (!component->classInfo().hooks.draws || !component->isActiveAndEnabled()) continue;
        auto* drawable = static_cast<Drawable*>(component.get());
        const bool isOnCanvas = around.canvas;
        items_.push_back(
            {.order = isOnCanvas ? around.canvas->sortingOrder : drawable->sortingOrder,
             .isOnCanvas = isOnCanvas,
             .depth = isOnCanvas ? 0 : object.transform.position().z,
             .place = int(items_.size()),
             .mask = around.mask,
             .camera = isOnCanvas && !around.canvas->isInWorld ? around.canvas->shownBy() : nullptr,
             .drawable = drawable});
    }
    // Added after the object's own drawables, which therefore keep the outer mask. An outer mask
    // always has a smaller index than those within it; `drawItems` relies on that.
    if (mask) {
        masks_.push_back({mask, around.mask});
        around.mask = int(masks_.size()) - 1;
    }
    for (auto& child : object.children()) gather(*child, around);
}

// Drawing

void Graphics::fadeAway(float seconds) {
    if (!lastFrame_) return;  // there was none yet
    // If a fade is still going on, the screen already holds the mixture, and the new fade starts
    // from that.
    fading_ = std::move(screen_);
    fadeLength_ = fadeLeft_ = seconds;
    resize(fading_->width(), fading_->height());
}

void Graphics::passTime(float seconds) {
    constexpr float longestStep = 1 / 30.f;  // a new scene's first frame may take a while
    if (!fading_) return;
    // After a hitch of half a second only 1/30 s is taken off, so the fade doesn't vanish in one
    // jump.
    fadeLeft_ -= std::min(seconds, longestStep);
    if (fadeLeft_ <= 0) fading_.reset();
}

void Graphics::drawFading() {
    if (!fading_) return;
    painter_->begin(Mat4(1), screenSize());
    // With the identity as view, the area from -1 to 1 covers the whole screen. A quarter of the
    // way through, the old frame is drawn at 0.75.
    painter_->quad(fading_->texture(), Mat4(1), {{-1, -1}, {2, 2}},
                   Color::white().withAlpha(fadeLeft_ / fadeLength_));
    glBindFramebuffer(GL_FRAMEBUFFER, screen_->framebuffer());
    painter_->end(std::nullopt);
    // The old frame now lies on the screen without `changes_` knowing, so the next one can't be
    // painted in parts.
    changes_.forget();
}

void Graphics::draw() {
    if (followsWindow_) followWindow();
    waitForLastFrame();
    pictures.beginFrame();
    gather();
    // Pictures that cameras make come first: the screen may show them.
    auto isEarlier = [](const Camera* a, const Camera* b) {
        return std::tuple(!a->drawsIntoPicture(), a->order) < std::tuple(!b->drawsIntoPicture(), b->order);
    };
    if (!std::is_sorted(cameras_.begin(), cameras_.end(), isEarlier))
        std::stable_sort(cameras_.begin(), cameras_.end(), isEarlier);
    // Counts by index, since an iterator wouldn't survive if `cameras_` grew while a camera draws.
    for (std::size_t i = 0; i < cameras_.size(); ++i) draw(*cameras_[i]);
    drawFading();
    lastFrame_ = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
    pictures.endFrame();
}

void Graphics::render(Camera& camera) {
    gather();
    draw(camera);
}

void Graphics::draw(Camera& camera) {
    drawing_ = &camera;
    // Comes before the view and area are read, so that what it changes there counts for this
    // frame.
    camera.onBeforeRender();
    const bool isOnScreen = !camera.drawsIntoPicture();
    RenderTarget& target = isOnScreen ? *screen_ : camera.target();
    const Rect area = camera.screenArea();
    painter_->begin(camera.viewProjection(), area.size, area.min);
    drawItems(camera);
    // Drawables note pictures that don't exist yet. These are made, the half-finished recording is
    // thrown away and all is drawn again, until a pass lacks nothing.
    while (!painter_->missing().empty()) {
        std::vector<PictureWish> missing = std::move(painter_->missing());
        pictures.drawNow(missing);
        painter_->restart();
        drawItems(camera);
    }
    // Bound only now, after the missing pictures were made: `end` paints into whatever is bound.
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer());
    std::optional<Color> background;
    if (camera.clears) background = camera.background.withAlpha(isOnScreen ? 1 : camera.background.a);
    // Painting only what changed works if the rest of the screen is still this camera's last
    // frame. So it must clear, cover everything and be the only one on the screen.
    const bool hasScreenAlone = isOnScreen && camera.clears && area.size == screenSize() &&
                                std::ranges::count(cameras_, false, &Camera::drawsIntoPicture) == 1;
    if (isOnScreen && !hasScreenAlone) changes_.forget();
    painter_->end(background, hasScreenAlone ? &changes_ : nullptr);
    target.noteChange();
    drawing_ = nullptr;
}

void Graphics::drawItems(const Camera& camera) {
    // Clips are measured in the camera's pixels, so each camera needs its own. An outer mask's
    // clip is there already when an inner one asks for it.
    clips_.clear();
    for (const MaskInTree& mask : masks_)
        clips_.push_back(
            mask.mask->clip(*painter_, mask.outer < 0 ? nullptr : &clips_[std::size_t(mask.outer)]));
    int mask = -1;
    for (const Item& item : items_) {
        if (item.camera && item.camera != &camera) continue;
        if (item.mask != mask) {
            mask = item.mask;
            painter_->setClip(mask < 0 ? nullptr : &clips_[std::size_t(mask)]);
        }
        // A drawable that throws costs only itself; the rest of the frame is still drawn.
        try {
            item.drawable->draw(*painter_);
        } catch (const std::exception& error) {
            logException(item.drawable->classInfo().name + ".draw on " + item.drawable->object().path(),
                         error);
        }
    }
}

void Graphics::show() {
    const int width = screen_->width(), height = screen_->height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen_->framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    if (sideBar_ > 0) {
        glClearColor(0.14f, 0.1f, 0.26f, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    // Both sides have the same size, so pixels are copied one to one. The scissor test must be
    // off, as `Painter::end` leaves it, or the copy would be cut.
    glBlitFramebuffer(0, 0, width, height, sideBar_, 0, sideBar_ + width, height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    SDL_GL_SwapWindow(window_);
}

// What is to come

Task<void> Graphics::prepare(SceneObject& tree) {
    for (Camera* own : tree.getAll<Camera>(/*inactiveToo=*/true))
        if (!prepared_ && !own->drawsIntoPicture()) prepared_ = own;
    const Camera* camera = mainCamera();
    std::vector<PictureWish> wishes;
    if (camera) {
        for (Canvas* canvas : tree.getAll<Canvas>(/*inactiveToo=*/true)) canvas->layOut();
        painter_->begin(camera->viewProjection(), camera->screenArea().size);
        // Makes `Painter::triangles` return at once, so only missing pictures are noted.
        painter_->isRehearsal = true;
        rehearse(tree);
        painter_->isRehearsal = false;
        wishes = std::move(painter_->missing());
        painter_->restart();
    }
    prepared_ = nullptr;
    return pictures.draw(std::move(wishes));
}

void Graphics::rehearse(SceneObject& object) {
    if (const Mask* mask = object.get<Mask>()) mask->clip(*painter_, nullptr);
    for (auto& component : object.components()) {
        // Asks for `isEnabled` alone, because the tree as a whole may still be switched off. For
        // the same reason the root isn't checked, only the children.
        if (!component->classInfo().hooks.draws || !component->isEnabled()) continue;
        try {
            static_cast<Drawable*>(component.get())->rehearse(*painter_);
        } catch (const std::exception& error) {
            logException(component->classInfo().name + ".rehearse on " + object.path(), error);
        }
    }
    for (auto& child : object.children())
        if (child->isActive()) rehearse(*child);
}

}  // namespace engine
