#include "engine/graphics/Camera.h"

namespace Kelvaro {

/// Names the cameras of a scene for two screens.
class DualDisplay : public engine::Component {
public:
    engine::Ref<engine::Camera> mainCamera, controlsCamera;
    bool autoEnable = true;

    FIELDS(mainCamera, controlsCamera, autoEnable)
};
REGISTER(DualDisplay);

}  // namespace Kelvaro
