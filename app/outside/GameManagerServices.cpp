// How `GameManagerScript` starts the services that count the app's use and send it messages.

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroServiceSettingsSO.h"
#include "app/startup/KelvaroManager.h"
#include "engine/analytics/Analytics.h"
#include "engine/core/Log.h"

namespace Kelvaro {

using engine::analytics;
using KAppsFlyer = KelvaroAnalytics::KAppsFlyer;

void GameManagerScript::initAmplitude() {
    // Assigned as a whole: whatever these options held before is gone.
    analytics().options = {{"key", KelvaroServiceSettingsSO::get().amplitudeKey()}, {"coppaControl", true}};
}

void GameManagerScript::StartAppsFlyer() {
    const std::string& key = KelvaroServiceSettingsSO::get().appsFlyerDevKey;
    // A key of blanks or tabs counts as none, and the service then gets neither options nor the
    // first event.
    if (key.find_first_not_of(" \t") == key.npos) return;
    // Merged into the options, so that an "uninstallToken" that came earlier stays. They are set
    // before the event below is logged.
    analytics()
        .of(KAppsFlyer::service)
        .options.update(
            {{"key", key}, {"app", engine::device().app.bundleId}, {"advertisingIdentifiers", false}});
    analytics().of(KAppsFlyer::service).log("Kelvaro Started");
}

void GameManagerScript::startFirebaseMessagingNotificationTracking() {
    // The first call finds false and leaves true, so the handlers are connected once. While the
    // module is off the flag isn't touched, and a later call can still connect.
    if (!KelvaroManager::EnableFirebaseMessagingModule || std::exchange(notifyTrackingStarted, true)) return;
    engine::pushMessages().onMessage.connect(*this, &OnMessageReceived);
    engine::pushMessages().onToken.connect(*this, &OnTokenReceived);
}

void GameManagerScript::OnTokenReceived(const std::string& token) {
    engine::logInfo("GM.Received Registration Token");
    analytics().of(KAppsFlyer::service).options["uninstallToken"] = token;
}

void GameManagerScript::OnMessageReceived(const engine::PushMessage& message) {
    engine::logInfo("GM.Received a new message from: {0}", message.from);
    // The event has properties, so it stays with `KAmplitude` and isn't handed on.
    if (message.isOpenedFromNotification)
        KelvaroAnalytics::KAmplitude::logEvent(
            "App Open Push", {{"Message", true}, {"From", message.from}, {"Payload", message.data}});
}

}  // namespace Kelvaro
