#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows what only this camera should see while it is on.
class KelvaroCamera : public engine::Component {
public:
    engine::Ref<engine::SceneObject> cameraRenderObjects;

    void onEnable() override {
        if (cameraRenderObjects) cameraRenderObjects->show();
    }
    void onDisable() override {
        if (cameraRenderObjects) cameraRenderObjects->hide();
    }

    FIELDS(cameraRenderObjects)
};
REGISTER(KelvaroCamera);

}  // namespace Kelvaro
