#include "app/screen/ScreenShape.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// Takes the more from the height of a stretched box the wider the screen is than 4:3.
class ResizeViewPort : public engine::Component {
public:
    float resizeStrenght = 1;

    void onStart() override {
        get<engine::Box>()->size = {0, resizeStrenght * (4 / 3.f - cameraAspect()) * 800};
    }

    FIELDS(resizeStrenght)
};
REGISTER(ResizeViewPort);

}  // namespace Kelvaro
