#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"

namespace Kelvaro {

/// For buttons that go straight to another scene, without the loading screen.
class ChangeScene : public engine::Component {
public:
    void goToScene(const std::string& sceneName) { engine::scenes().load(sceneName); }

    OPERATIONS(goToScene)
};
REGISTER(ChangeScene);

}  // namespace Kelvaro
