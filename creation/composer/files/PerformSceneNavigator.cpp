#include "app/road/SceneHelper.h"

namespace Kelvaro {

/// The screen before the band composer. It lists no performances: those are loaded on the stage itself.
class PerformSceneNavigator : public engine::Component {
public:
    void createNewScene() { object().getOrAdd<SceneHelper>().ChangeSceneTo("KelvaroPerform"); }

    OPERATIONS(createNewScene)
};

REGISTER(PerformSceneNavigator);

}  // namespace Kelvaro
