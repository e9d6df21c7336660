/*
 * Records whether the person wants notifications and then tells its listeners. Both answers go
 * through answer(), which logs the event and sets the user property before onChosen fires; a yes
 * starts the messaging service first.
 */
#include "accounts/windows/Messages.h"
#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "engine/core/Log.h"
#include "engine/outside/PushMessages.h"

namespace Kelvaro {

/// The two answers to whether the app may send notifications.
class NotificationChoice : public engine::Component {
public:
    engine::Event<> onChosen;

    void enablePushNotification() {
        // A device that can't be reached gets a message but gives no answer: nothing is logged and
        // onChosen stays silent, so the question remains open.
        if (!engine::pushMessages().reachThisDevice)
            return tell(worded("notify_unsupported", "Notifications are not supported on this device"));
        engine::logInfo("Calling register for Push Notification");
        if (const auto game = GameManagerScript::instance)
            game->services.startFirebaseMessagingNotificationTracking();
        answer("Push Notif Enable", true);
    }
    void skippedEnableNotification() { answer("Push Notif Later", false); }

    FIELDS(onChosen)
    OPERATIONS(enablePushNotification, skippedEnableNotification)

private:
    void answer(const char* event, bool isEnabled) {
        KelvaroAnalytics::KAmplitude::logEvent(event);
        KelvaroAnalytics::KAmplitude::setUserProperty("push enabled", isEnabled);
        onChosen();
    }
};
REGISTER(NotificationChoice);

}  // namespace Kelvaro
