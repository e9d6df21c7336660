
/*
 * A click leaves `shopSelected` set in the hub route and loads the hub, whose strip clears it at
 * its start and goes to the shop card.
 */
#include "app/GameManagerScript.h"
#include "app/road/HubRoute.h"
#include "courses/hub/DragBetweenScenesScript.h"
#include "engine/core/Log.h"

namespace Kelvaro {

using namespace engine;

/// A decoration that leads to the token store.
class TouchObjectScript : public Component {
public:
    bool goToShopWhenTouched = true;

    void loadStartScreenAndTakeUserToTheShop() {
        const auto game = GameManagerScript::instance;
        if (!game) return logWarning("Game Manager Script Missing");
        // Set after the manager is found, the flag also stops a second click from loading the hub
        // again.
        if (std::exchange(hubRoute().shopSelected, true)) return;
        game->loadSpecificLevelThroughLoadingScene(DragBetweenScenesScript::hubScene,
                                                   ScreenOrientation::LandscapeLeft);
    }

    void onClick(PointerEvent&) override {
        if (goToShopWhenTouched) loadStartScreenAndTakeUserToTheShop();
    }

    FIELDS(goToShopWhenTouched)
    OPERATIONS(loadStartScreenAndTakeUserToTheShop)
};
REGISTER(TouchObjectScript);

}  // namespace Kelvaro
