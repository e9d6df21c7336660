#include "playerdata/UserManagerScript.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(UserManagerScript);

bool UserManagerScript::TryGetInstance(engine::Ref<UserManagerScript>& userManager) {
    userManager = instance;
    return bool(userManager);
}

void UserManagerScript::onCreate() {
    lpdata.LoadLocalData();
    engine::world().keep(object());
    instance = this;
}

void UserManagerScript::setupUserManagerFirebase() {
    engine::logInfo("UM.setupUserManagerFirebase: Initializing Firebase");
}

void UserManagerScript::setupUserManagerNonFirebase() { _isInitialized = true; }

engine::Routine UserManagerScript::WaitforInit(float seconds) {
    const double start = engine::Time::realNow;
    co_await engine::until([=, this] { return _isInitialized || engine::Time::realNow - start >= seconds; });
    if (!_isInitialized) engine::logError("Kelvaro User Manager not initalized after {0} seconds.", seconds);
}

std::string UserManagerScript::GetLocalization() const {
    return _udata.localeSetting.empty() ? "Automatic" : _udata.localeSetting;
}

void UserManagerScript::SaveUserData(const std::function<void(UData&)>& changes,
                                     const std::vector<std::string>&, bool) {
    changes(_udata);
}

}  // namespace Kelvaro
