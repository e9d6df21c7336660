
/*
 * Waits for the first frame to be drawn, then reads the pixels under the box and makes them its
 * image.
 */
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

using namespace engine;

/// Keeps what the screen first shows in its box as the box's own picture.
class KelvaroRectCapture : public Component {
public:
    void onStart() override { run(capture()); }

private:
    Routine capture() {
        co_await endOfFrame();
        const Camera& camera = *graphics().mainCamera();
        const auto corners = get<Box>()->worldCorners();
        const auto onScreen = [&](Vec3 corner) {
            // Whole pixels within the screen: a box from x = -40 to 100.3 is read from 0 to 100.
            return glm::clamp(glm::round(camera.toScreen(corner)), Vec2(0), graphics().screenSize());
        };
        const Vec2 low = onScreen(corners[0]), size = onScreen(corners[2]) - low;
        // A box wholly off the screen is clamped to no width or height, and gets no picture.
        if (size.x > 0 && size.y > 0)
            object().getOrAdd<Image>().picture = Picture::fromBitmap(graphics().read({low, size}));
    }
};
REGISTER(KelvaroRectCapture);

}  // namespace Kelvaro
