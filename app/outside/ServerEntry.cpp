#include "engine/cloud/Cloud.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// On what leads to other people: it is there only if the accounts' service is shared with them.
class ServerEntry : public engine::Component {
public:
    void onEnable() override {
        if (engine::cloud().isOnlyHere()) object().hide();
    }
};
REGISTER(ServerEntry);

}  // namespace Kelvaro
