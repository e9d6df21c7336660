#include "playerdata/UserManagerScript.h"

#include "app/GameManagerScript.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using engine::logInfo;

REGISTER(UserManagerScript);

bool UserManagerScript::TryGetInstance(engine::Ref<UserManagerScript>& userManager) {
    userManager = instance;
    return bool(userManager);
}

void UserManagerScript::onCreate() {
    const auto& app = engine::device().app;
    logInfo("UM.Awake - App: {0} ({1}) - IDFV: ", app.bundleId, app.version);
    logInfo(engine::files().folder().string());
    lpdata.LoadLocalData();
    _useMultiuser = lpdata.IsSchoolOrFamilyAccount();
    logInfo("UM.Awake - _useMultiUser = {0}", _useMultiuser);
    _useLocalDeviceFileData = _useMultiuser || lpdata.useLocalDeviceFileData;
    logInfo(
        "UM.Awake - _useLocalDeviceFileData = _useMultiuser {0} or _lpdata.useLocalDeviceFileData {1} = {2}",
        _useMultiuser, lpdata.useLocalDeviceFileData, _useLocalDeviceFileData);
    lpdata.useLocalDeviceFileData = _useLocalDeviceFileData;
    lpdata.SaveLocalData();
    engine::world().keep(object());
    instance = this;
    RegisterUserManagerScript();
    loadDeviceData();
}

void UserManagerScript::RegisterUserManagerScript() {
    if (auto* game = GameManagerScript::FindGameManagerScript()) game->userManagerScript = this;
}

void UserManagerScript::onDestroy() {
    logInfo("UM.OnDestroy");
    writeWhatIsDue();
}

void UserManagerScript::setupUserManagerNonFirebase() {
    if (!firebaseLoaded) return setupUserManager();
    // Word of who is signed in normally comes at once, but no child is kept waiting for it.
    constexpr double longest = 1;  // seconds
    engine::tasks().delay(longest).then([self = engine::Ref(this)](auto) {
        if (self) self->setupUserManager();
    });
}

void UserManagerScript::setupUserManager() {
    if (_isInitialized) return;
    const auto& app = engine::device().app;
    logInfo("Um.setupUserManager - Init");
    logInfo("Um.setupUserManager - appID: {0} appVersion: {1} appType: {2}", app.bundleId, app.version,
            AppType);
    logInfo("Um.setupUserManager - _useMultiuser = {0}", _useMultiuser);
    logInfo("Um.setupUserManager - _useLocalDeviceFileData = {0}", _useLocalDeviceFileData);
    old_loadUser();
    _isInitialized = true;
    firebaseUserDataLoaded = true;
    logInfo("Um.setupUserManager - Done");
}

engine::Routine UserManagerScript::WaitforInit(float seconds) {
    co_await engine::until([this] { return _isInitialized; }, seconds);
    if (!_isInitialized) engine::logError("Kelvaro User Manager not initalized after {0} seconds.", seconds);
}

void UserManagerScript::later(void (UserManagerScript::*step)()) {
    MainThreadTask([self = engine::Ref(this), step](auto) {
        if (self) (self.get()->*step)();
    });
}

}  // namespace Kelvaro
