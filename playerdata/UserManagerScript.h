#pragma once

#include <map>
#include <set>

#include "engine/scene/Component.h"
#include "playerdata/MainThreadTasks.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/cloud/AccountKind.h"
#include "playerdata/cloud/AccountServices.h"
#include "playerdata/cloud/CloudSync.h"
#include "playerdata/cloud/Session.h"
#include "playerdata/groups/PlayerGroupCloud.h"
#include "playerdata/signin/SignInCompletion.h"
#include "playerdata/signin/SignInRoads.h"
#include "shared/IOnboarding.h"

namespace Kelvaro {

/// Keeps what is known of the account and its players. It lives as long as the app runs.
///
/// Games need only what it is, the `PlayerRecords`: they read `pdata()`, and change it as they save.
///
///     user.SavePlayerProgress([&](PData& player) { player.SetTopLevelNr(course, 3); }, {"topLevel"}, false);
///
/// The adults' screens also use what it owns; see README.md. It knows no screen: those listen to it.
class UserManagerScript : public engine::Component, public PlayerRecords, public MainThreadTasks {
public:
    /// Kinds of screen, as bits.
    enum SceneType { UNDEFINED = 0, MAINSCREEN = 1, MAP = 2 };

    static inline engine::Ref<UserManagerScript> instance;
    static bool TryGetInstance(engine::Ref<UserManagerScript>& userManager);

    UserManagerScript() : PlayerRecords(static_cast<const Object&>(*this)) {}

    Session session{*this, *this};
    SignInRoads signIn{session};
    SignInCompletion completion{*this};
    CloudSync sync{*this, *this, session};
    AccountServices services{*this, session};
    PlayerGroupCloud groups{*this, session};
    AccountKind accountKind{*this, session, sync, services, groups};

    // Starting. The game manager calls the first when the outside services are ready, the second anyway.

    void setupUserManagerFirebase() { session.InitializeFirebase(); }
    void setupUserManagerNonFirebase();
    /// From now on the records can be used. It comes about whatever the cloud does.
    bool IsInitialized() const { return areLoaded(); }
    /// Ends when the records can be used, or after that many seconds.
    engine::Routine WaitforInit(float seconds);

    // The account.

    bool IsUserSignedIn() const { return session.IsFIBUserSignedIn(); }
    bool IsCurrentUserSkolonUser() const { return session.IsCurrentUserSkolonUser(); }
    void logout() { session.logout(); }

    using PlayerRecords::SetCurrentPlayerId;
    /// Its players are on the screen. Without one, those of the current group matter again.
    void showGroup(const std::string& groupId);
    /// For whoever picks a player: waits a moment for what the cloud has of them, and opens the start
    /// screen. Their group becomes the current one. With `copyPlayer` they go on with what the main player
    /// has. An empty id: a guest plays.
    Task<void> SetCurrentPlayerId(std::string playerId, bool copyPlayer);

    // Screens.

    /// The first-run screens lead to an account; to a school's.
    static inline bool onboardingThroughSignIn = false, onboardingCreatingSchoolAccount = false;
    /// They open on the form that tells which school it is, and end with it.
    static inline bool onboardingForSchoolDetails = false;
    /// The start screen opens on the list of players. `gone`: who was playing, and has been deleted
    /// elsewhere.
    void askWhoIsPlaying(const std::string& gone = {});
    /// Until somebody is picked, or an adult leaves the list.
    bool asksWhoIsPlaying = false;
    /// Nobody has said who is playing, so what is won would be nobody's, or another child's.
    bool isPlayerUnknown() const;
    std::string playerGone;
    int startScreenSelection = 0;       // the section that was open
    bool force_showStartScene = false;  // even from the first-run screens
    /// The argument: by way of the loading scene.
    engine::Event<bool> onMainSceneWanted;

    /// The group knows of stars that this device doesn't have, as where it was never online with this player.
    bool lacksStars() const;

    /// The language of the current player or else of the account, or "Automatic".
    std::string GetLocalization() const;

    void AddSceneType(SceneType type) { _currentSceneType |= type; }
    void RemoveSceneType(SceneType type) { _currentSceneType &= ~type; }
    bool InMainScreenOrMap() const { return _currentSceneType & (MAINSCREEN | MAP); }

    /// Whether a device that never showed the first-run screens is sent there.
    bool RequireOpeningScreenShown() const;
    /// To this account, or on this device.
    bool OpeningScreenShown() const;
    bool isOnboarding() const;
    void SetOnboardingManager(engine::Ref<engine::SceneObject> manager) { onboardingManager = manager; }
    IOnboarding* TryGetOnboardingQuorvanManager() const;
    void showSpinner();
    void dismissSpinner();
    /// Unless the first-run screens are open; then they decide.
    void call_ShowStartScene(bool useLoadingScene = false);
    void OpenMainScene(bool useLoadingScene = false) { onMainSceneWanted(useLoadingScene); }
    void goToMainMenu() { call_ShowStartScene(true); }

    void onCreate() override;
    void onDestroy() override;

    FIELDS(startScreenSelection)

private:
    void connectParts();
    void setupUserManager();
    void FIBProcessAuthStateChanged(const FIBAuthState& state);
    void nameCurrentPlayer();
    void keepGroup();
    void noteStars(const PlayerFields& record, const std::string& playerId);
    void noteUnsentStars();
    Task<void> takeLeaveOf(std::string playerId);

    int _currentSceneType = UNDEFINED;
    std::string shownGroup_;
    std::map<std::string, double> groupsFetched_;  // when, by id
    std::set<std::string> gone_;                   // players who have been deleted, as far as was heard
    engine::Ref<engine::SceneObject> onboardingManager;
};

/// For screens, which only run once the app has started.
inline UserManagerScript& userManager() { return *UserManagerScript::instance; }

}  // namespace Kelvaro
