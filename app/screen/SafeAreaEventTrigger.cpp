#include "app/GameManagerScript.h"

namespace Kelvaro {

/// Called when a screen opens: what its forerunner left to be reported is done with.
class SafeAreaEventTrigger : public engine::Component {
public:
    void logLastSafeAreaEvent() {
        using SafeAreaEvents = GameManagerScript::SafeAreaEvents;
        if (auto* manager = GameManagerScript::FindGameManagerScript())
            manager->lastSafeAreaEvent = SafeAreaEvents::None;
    }

    OPERATIONS(logLastSafeAreaEvent)
};
REGISTER(SafeAreaEventTrigger);

}  // namespace Kelvaro
