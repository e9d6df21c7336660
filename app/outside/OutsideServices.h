#pragma once

#include "engine/cloud/Cloud.h"
#include "engine/outside/PushMessages.h"
#include "engine/scene/Routine.h"

namespace Kelvaro {

class GameManagerScript;

/// The services that count the app's use, send it messages and keep its accounts. The app never waits long
/// for them.
class OutsideServices {
public:
    explicit OutsideServices(GameManagerScript& game) : game_(game) {}

    bool firebaseReady = false;        // the check of the outside services has ended, well or not
    bool firebaseInitialized = false;  // they are in use
    engine::Cloud::DependencyStatus dependencyStatus{};
    bool notifyTrackingStarted = false;  // push messages are listened to

    /// Whether they can be used. Before anything else.
    void check();
    void initAmplitude();
    /// Ends after a few seconds, also where they don't answer.
    engine::Routine start();
    /// Those that hadn't answered by then are used once they do.
    engine::Routine startLate();
    /// Listens to push messages from now on, where their module is on.
    void startFirebaseMessagingNotificationTracking();

private:
    engine::Routine WaitForFirebaseReady();
    void StartFirebase();
    void StartAppsFlyer();
    static void OnTokenReceived(const std::string& token);
    static void OnMessageReceived(const engine::PushMessage& message);

    GameManagerScript& game_;
};

}  // namespace Kelvaro
