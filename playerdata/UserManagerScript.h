#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/cloud/DatabaseReference.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "playerdata/MainThreadTasks.h"
#include "playerdata/SignInType.h"
#include "playerdata/device/DummyMultiUserData.h"
#include "playerdata/device/LocalDeviceDataWrapper.h"
#include "playerdata/records/PlayerData.h"

namespace Kelvaro {

class OnboardingQuorvanManager;

/// Keeps what is known of the account and its players. It lives as long as the app runs.
///
/// Screens read `pdata()` and `udata()`, and change them as they save:
///
///     user.SavePlayerProgress([&](PData& player) { player.SetTopLevelNr(course, 3); }, {"topLevel"}, false);
///
/// It holds the account with its main player, who share a file, and for a family or a school the
/// current player, who has one to themselves. A record is only ever written to the file that it was
/// loaded from; when another account or player becomes the current one, the records follow.
class UserManagerScript : public engine::Component, public MainThreadTasks {
public:
    using Date = std::optional<engine::DateTime>;
    using UserChange = std::function<void(UData&)>;
    using PlayerChange = std::function<void(PData&)>;
    /// The members that a change touches. They are for whoever reads the call.
    using Keys = std::vector<std::string>;

    enum class DataOrigin { Unknown, Local, Local_Binary, Local_Json, Remote_Firebase };
    enum class LoadDeviceDataResult { DISABLED, LOADED, CREATED };
    /// Kinds of screen, as bits.
    enum SceneType { UNDEFINED = 0, MAINSCREEN = 1, MAP = 2 };

    static constexpr const char* AppType = "fablink";
    static inline engine::Ref<UserManagerScript> instance;
    static bool TryGetInstance(engine::Ref<UserManagerScript>& userManager);

    // Starting. The game manager calls the first if the outside services are ready, and then the second.

    void setupUserManagerFirebase();
    void setupUserManagerNonFirebase();
    /// From now on the records can be used. It comes about whatever the cloud does.
    bool IsInitialized() const { return _isInitialized; }
    /// Ends when the records can be used, or after that many seconds.
    engine::Routine WaitforInit(float seconds);

    // The records.

    LPData lpdata;
    UData& udata() { return _udata; }
    const UData& udata() const { return _udata; }
    /// The player in use: the current one if there is one, else the main player.
    PData& pdata() { return HasCurrentPlayerId() ? _cpdata : _pdata; }
    const PData& pdata() const { return HasCurrentPlayerId() ? _cpdata : _pdata; }

    // Saving. The change is made at once; the writing follows within a few frames, off the main thread,
    // and once for saves that come together. With `refresh` the screens show the change.

    void SaveUserData(const UserChange& changes, const Keys& keys, bool refresh);
    void SavePlayerData(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SavePlayerProgress(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SaveCharactersCustomization(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SaveUserData(bool refresh) { SaveUserData(nullptr, {}, refresh); }
    void SavePlayerData(bool refresh) { SavePlayerData(nullptr, {}, refresh); }
    void SavePlayerProgress(bool refresh) { SavePlayerProgress(nullptr, {}, refresh); }
    void SaveCharactersCustomization(bool refresh) { SaveCharactersCustomization(nullptr, {}, refresh); }
    void SaveAllPlayerData(bool refresh) { savePlayer(refresh, SaveCallOrigin::PlayerData); }
    void SavePerformData(bool refresh) { savePlayer(refresh, SaveCallOrigin::PerformData); }
    /// What every music button does.
    void SaveMuteBackgroundSound(bool isMuted);
    /// The account, its main player and the current player.
    void SaveAllData(bool refresh);
    void SaveLPData() const { lpdata.SaveLocalData(); }
    /// Whether the last save of the player in use has reached the cloud.
    bool verifySavedProgress() const;
    /// A new account record and main player. The file changes with the next save.
    void resetUserProfile(bool andLogOut);
    /// The player in use starts anew, in the file too. One of a family or a school stays who they are.
    void resetPlayerInUse();

    // Taking in a stored record. What comes from the cloud is saved on the device in turn.

    /// As the account and its main player.
    void loadValuesForOldUser(PlayerData data, DataOrigin origin);
    /// As the current player.
    void loadValuesForOldPlayer(PlayerData data, DataOrigin origin);
    /// As the main player alone.
    void loadLoaededFirebaseValuesForUser(const FirebaseOldUserData& node);

    // Who is the current one on this device. An empty id means none.

    /// The account is a family's or a school's.
    bool UseMultiuser() const { return _useMultiuser; }
    bool IsSchoolAccount() const { return lpdata.isSchoolAccount; }
    /// On a family's or a school's device nobody has said who is playing.
    bool IsGuestPlayer() const { return lpdata.IsSchoolOrFamilyAccount() && !HasCurrentPlayerId(); }
    /// The account was made through the Skolon school platform.
    bool IsCurrentUserSkolonUser() const;
    const IMultiUserData& multiUser() const;
    std::string GetCurrentUserId() const { return multiUser().GetCurrentUserId(); }
    std::string GetCurrentRemoteOwnerId() const { return multiUser().GetCurrentRemoteOwnerId(); }
    std::string GetCurrentAccountType() const { return multiUser().GetCurrentAccountType(); }
    std::string GetCurrentPlayerGroupId() const { return multiUser().GetCurrentPlayerGroupId(); }
    std::string GetCurrentPlayerId() const { return multiUser().GetCurrentPlayerId(); }
    std::string GetCurrentPlayerName() const { return multiUser().GetCurrentPlayerName(); }
    bool HasCurrentPlayerId() const { return !GetCurrentPlayerId().empty(); }
    bool IsCurrentPlayerId(const std::string& id) const { return !id.empty() && id == GetCurrentPlayerId(); }

    void SetCurrentUserId(const std::string& userId);
    void SetCurrentRemoteUserId(const std::string& remoteUserId);
    void SetCurrentRemoteOwnerId(const std::string& remoteOwnerId);
    void SetCurrentAccountType(const std::string& accountType);
    void SetCurrentPlayerGroupId(const std::string& groupId);
    void SetCurrentPlayerId(const std::string& playerId);
    void ResetCurrentPlayerId() { SetCurrentPlayerId({}); }

    // The device's files.

    std::string CurrentLocalUserFilePath() const;
    std::string CurrentLocalUserPlayerGroupsFilePath() const;
    /// Empty without a current player.
    std::string CurrentLocalUserPlayerFilePath() const {
        return multiUser().CurrentLocalUserPlayerFilePath();
    }
    /// None on a device without an index.
    const LocalDeviceFileData* TryGetLocalDeviceFileData() const;
    void SaveLocalDeviceFileData();
    int CurrentUserRecentPlayerFilesCount() const;
    /// Deletes the files of all players, in the cloud or not; the current one starts anew.
    void UnloadUserPlayerFiles();

    struct SaveTimes {
        Date local, remote;
    };
    /// None where the device's flags are another player's.
    std::optional<SaveTimes> TryGetCurrentPlayerSaveTime() const;
    /// `ignoreNull`: a missing time leaves the known one. `onlyIfNotSet`: a known one always stays.
    void UpdateCurrentPlayerSaveTime(Date local, Date remote, bool ignoreNull, bool onlyIfNotSet);

    // The cloud.

    bool firebaseLoaded = false;       // the references below are there
    bool firebaseIsBeingUsed = false;  // somebody is signed in
    bool firebaseUserDataLoaded = false, firebasePlayerDataLoaded = false;
    /// A school account that is found signed in doesn't belong on this device.
    bool logoutIfSchoolAccount = false;
    /// Signing in asks before the cloud's data take the place of the device's.
    bool ShowPromptBeforeLoading = false;
    engine::CloudUserRef fib_currentUser;
    std::optional<engine::DatabaseReference> fib_rootReference, fib_usersReference, fib_groupsReference,
        fib_groupMembersReference, fib_oldPlayersReference, fib_zindleTunesReference;

    bool FIBIsConnected() const { return fib_isConnected; }
    bool IsUserSignedIn() const { return _isUserSignedIn; }
    /// Afterwards nobody is signed in, and the records are those of a device without an account.
    void logout();
    /// For login links; player and group may be empty. Whether it works or not, the start screen follows.
    void SignInUserByUserToken(const std::string& token, const std::string& playerId,
                               const std::string& groupId);
    /// The cloud allows this only for the account that is signed in.
    void SignInUserByUserId(const std::string& userId, const std::string& playerId,
                            const std::string& groupId);
    /// Tells the signed-in account of this device. Nobody hears of a failure.
    Task<void> FIBSendDeviceData();

    // Screens.

    /// The first-run screens lead to an account; to a school's.
    static inline bool onboardingThroughSignIn = false, onboardingCreatingSchoolAccount = false;
    bool marketingPermissionToggleValue = false;  // as chosen when signing up
    int startScreenSelection = 0;                 // the section that was open
    bool force_showStartScene = false;            // even from the first-run screens
    /// The account or the player may be another one, or have changed.
    engine::Event<> onUserRefreshed;

    /// In a later frame: language, locks and whoever listens to `onUserRefreshed`.
    void RefreshUser();
    /// The language of the current player or else of the account, or "Automatic".
    std::string GetLocalization() const;
    void LoadLocalization(const std::string& localeSetting);

    void AddSceneType(SceneType type) { _currentSceneType |= type; }
    void RemoveSceneType(SceneType type) { _currentSceneType &= ~type; }
    bool InMainScreenOrMap() const { return _currentSceneType & (MAINSCREEN | MAP); }

    /// Whether a device that never showed the first-run screens is sent there.
    bool RequireOpeningScreenShown() const { return false; }
    /// To this account, or on this device.
    bool OpeningScreenShown() const;
    bool isOnboarding() const;
    void SetOnboardingManager(engine::Ref<engine::SceneObject> manager) { onboardingManager = manager; }
    OnboardingQuorvanManager* TryGetOnboardingQuorvanManager() const;
    void showSpinner();
    void dismissSpinner();
    /// Unless the first-run screens are open; then they decide.
    void call_ShowStartScene(bool useLoadingScene = false);
    void OpenMainScene(bool useLoadingScene = false);
    void goToMainMenu();

    void onCreate() override;
    void onDestroy() override;

    FIELDS(marketingPermissionToggleValue, startScreenSelection)

private:
    static constexpr const char* oldLocalUserSavePath = "KelvaroUserInfo.dat.json";
    static constexpr const char* oldLocalPlayerSavePath = "KelvaroPlayerInfo.dat.json";

    /// Whose a held record is, and where it is kept. No file: it hasn't been loaded, and is never written.
    struct Home {
        std::string userId, playerId, file;
        bool operator==(const Home&) const = default;
    };

    void RegisterUserManagerScript();
    void setupUserManager();

    void InitializeFirebase();
    void FIBFirstAuthStateChanged();
    void takeSignedInUser();
    engine::Routine finishLinkSignIn(Task<void> signIn, std::string playerId, std::string groupId);
    void reportUserEmail(const engine::CloudUser& user) const;

    IMultiUserData& multiUserToChange();
    void loadDeviceData();
    LoadDeviceDataResult createNewDeviceDataOrUseLocal();
    /// What is on its way to the old files gets there; then the records of the new ones are loaded.
    void changeCurrent(const std::function<void(IMultiUserData&)>& change);

    void old_loadUser();
    /// Each is false where the right records are held already.
    bool old_createNewUserOrUseLocal();
    bool createNewPlayerOrUseLocal();
    void old_createNewUser();
    void loadValuesForPlayer(PData& held, PData loaded, DataOrigin origin);

    void saveUser(bool refresh, SaveCallOrigin origin);
    void savePlayer(bool refresh, SaveCallOrigin origin);
    void changePlayer(const PlayerChange& changes, bool refresh, SaveCallOrigin origin);
    void scheduleWrite(bool& isDue);
    void writeWhatIsDue();
    void saveUserOld_Internal();
    void savePlayerOldPlayer_Internal();

    /// In a later frame, if this is still there by then.
    void later(void (UserManagerScript::*step)());
    void refresh_UserInternal();
    void call_refreshUserProgress();

    UData _udata;
    PData _pdata, _cpdata;  // the main player and the current one
    Home userHome_, playerHome_;
    bool isUserWriteDue_ = false, isPlayerWriteDue_ = false;

    bool _isInitialized = false;
    bool _useMultiuser = false;
    bool _useLocalDeviceFileData = false;
    LocalDeviceDataWrapper _localDeviceData{lpdata};
    DummyMultiUserData _multiUser{lpdata};

    bool fib_isConnected = false;
    bool _isUserSignedIn = false;
    SignInType _signInType = SignInType::NotSignedIn;
    int firstAuthListener_ = 0;

    int _currentSceneType = UNDEFINED;
    engine::Ref<engine::SceneObject> onboardingManager;
};

/// For screens, which only run once the app has started.
inline UserManagerScript& userManager() { return *UserManagerScript::instance; }

}  // namespace Kelvaro
