/*
 * Starts Firebase and AppsFlyer and receives push messages. `check` asks for Firebase's
 * dependencies and sets `firebaseReady` when the answer comes; `start` waits for that a short
 * while, and `startLate` makes up for it if the answer was late. The module flags tell whether
 * Firebase can be used, `firebaseReady` only that this is known.
 */
#include "app/outside/OutsideServices.h"

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroServiceSettingsSO.h"
#include "app/startup/KelvaroManager.h"
#include "engine/analytics/Analytics.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::analytics;
using engine::logError;
using engine::logInfo;
using KAppsFlyer = KelvaroAnalytics::KAppsFlyer;

// Starting

void OutsideServices::check() {
    // The answer may come after the game has gone, and this object is reached through the game, so
    // the `Ref` is asked first.
    engine::cloud().checkDependencies().then([game = engine::Ref(&game_), this](auto check) {
        if (!game) return;
        dependencyStatus = check.result();
        const bool isAvailable = dependencyStatus == engine::Cloud::DependencyStatus::Available;
        KelvaroManager::EnableFirebaseMessagingModule = isAvailable;
        if (isAvailable) {
            logInfo("GM.AwakeFirebase - firebaseReady = True");
        } else {
            logError("GM.AwakeFirebase - Could not resolve all Firebase dependencies: {0}", dependencyStatus);
            KelvaroManager::EnableFirebaseAnalyticsModule = false;
            logInfo("GM.AwakeFirebase - Analytics and Messaging disabled, firebaseReady = True");
        }
        // Set after a failure too, or `startLate` would wait forever. It comes last because the
        // waiting routines go by the module flags set above.
        firebaseReady = true;
    });
}

engine::Routine OutsideServices::start() {
    // After the time limit it goes on without Firebase, and AppsFlyer starts in either case.
    co_await WaitForFirebaseReady();
    StartFirebase();
    StartAppsFlyer();
}

engine::Routine OutsideServices::startLate() {
    // Nothing is left to do if `start` got its answer in time. Otherwise the wait has no limit.
    if (firebaseInitialized) co_return;
    co_await engine::until([this] { return firebaseReady; });
    StartFirebase();
}

engine::Routine OutsideServices::WaitForFirebaseReady() {
    constexpr double longest = 5;  // seconds
    const double start = engine::Time::realNow;
    co_await engine::until([this] { return firebaseReady; }, longest);
    // The wait ends in the same way for an answer and for the limit; only the flag tells which.
    if (!firebaseReady)
        logError("GM.WaitForFirebaseReady {0} seconds (max {1})", engine::Time::realNow - start, longest);
}

void OutsideServices::StartFirebase() {
    const auto& user = game_.userManagerScript;
    if (firebaseReady) {
        // Does nothing if `check` has turned the module off, as the next call does for messages.
        KelvaroAnalytics::KFirebase::SetAnalyticsCollectionEnabled(true);
        startFirebaseMessagingNotificationTracking();
        firebaseInitialized = true;
        if (user) user->setupUserManagerFirebase();
    } else {
        logInfo("GM.StartFirebase - Firebase not ready");
    }
    // Runs with or without Firebase, and so once more when `startLate` follows a `start` that ran
    // out of time.
    if (user) user->setupUserManagerNonFirebase();
}

void OutsideServices::initAmplitude() {
    analytics().options = {{"key", KelvaroServiceSettingsSO::get().amplitudeKey()}, {"coppaControl", true}};
}

void OutsideServices::StartAppsFlyer() {
    const std::string& key = KelvaroServiceSettingsSO::get().appsFlyerDevKey;
    // Blanks alone count as no key, and AppsFlyer isn't set up.
    if (key.find_first_not_of(" \t") == key.npos) return;
    analytics()
        .of(KAppsFlyer::service)
        .options.update(
            {{"key", key}, {"app", engine::device().app.bundleId}, {"advertisingIdentifiers", false}});
    analytics().of(KAppsFlyer::service).log("Kelvaro Started");
}

// Messages

void OutsideServices::startFirebaseMessagingNotificationTracking() {
    // Connects once. While messaging is off the flag stays untouched, so a later call still can.
    if (!KelvaroManager::EnableFirebaseMessagingModule || std::exchange(notifyTrackingStarted, true)) return;
    engine::pushMessages().onMessage.connect(game_, &OnMessageReceived);
    engine::pushMessages().onToken.connect(game_, &OnTokenReceived);
}

void OutsideServices::OnTokenReceived(const std::string& token) {
    logInfo("GM.Received Registration Token");
    // Kept even if AppsFlyer hasn't started; its start merges its options and leaves this one.
    analytics().of(KAppsFlyer::service).options["uninstallToken"] = token;
}

void OutsideServices::OnMessageReceived(const engine::PushMessage& message) {
    logInfo("GM.Received a new message from: {0}", message.from);
    if (message.isOpenedFromNotification)
        KelvaroAnalytics::KAmplitude::logEvent(
            "App Open Push", {{"Message", true}, {"From", message.from}, {"Payload", message.data}});
}

}  // namespace Kelvaro
