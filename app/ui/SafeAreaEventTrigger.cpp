#include "app/GameManagerScript.h"

namespace Kelvaro {

/// For the start of a screen: what happened on the way to it has been heard of then.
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
