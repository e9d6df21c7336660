/*
 * Shows what a named camera sees and, on each late frame, switches that camera on or off by
 * whether a corner of the picture lies on the main camera's screen.
 */
#include "courses/list/CourseImage.h"

#include "engine/graphics/Graphics.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/RawImage.h"

namespace Kelvaro {

REGISTER(CourseImage);

void CourseImage::film(const std::string& cameraName) {
    constexpr float pixels = 512;
    const auto* found = cameraName.empty() ? nullptr : engine::world().findByName(cameraName, true);
    camera = found ? found->get<engine::Camera>() : nullptr;
    // A name that finds no camera hides the whole picture.
    object().setActive(bool(camera));
    if (!camera) return;
    camera->textureSize = engine::Vec2(pixels);
    get<engine::RawImage>()->camera = camera;
}

void CourseImage::onLateFrame() {
    if (camera) camera->object().setActive(isInFrame());
}

void CourseImage::onDisable() {
    // The late frame no longer comes once this is disabled, so the camera would otherwise stay as
    // it was.
    if (camera) camera->object().hide();
}

bool CourseImage::isInFrame() const {
    const engine::Camera* main = engine::graphics().mainCamera();
    return main && std::ranges::any_of(get<engine::Box>()->worldCorners(), [&](engine::Vec3 corner) {
               return main->screenArea().contains(main->toScreen(corner));
           });
}

}  // namespace Kelvaro
