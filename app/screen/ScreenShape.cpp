/*
 * Takes the shape from the main camera, or from the whole screen while there is no such camera.
 */
#include "app/screen/ScreenShape.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"

namespace Kelvaro {

float cameraAspect() {
    if (const engine::Camera* camera = engine::graphics().mainCamera()) return camera->aspect();
    const engine::Vec2 screen = engine::graphics().screenSize();
    return screen.x / screen.y;
}

}  // namespace Kelvaro
