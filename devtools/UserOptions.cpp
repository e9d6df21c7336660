/*
 * Fills the console's "User" category: switches for several users and recent groups, buttons that
 * sign in a test account or sign out, and values that tell who is playing. The ids of the test
 * accounts come from a settings file and are read when a button is pressed. Everything else about
 * users goes through the user manager, which may not exist yet, so each use tests for its instance
 * first.
 */
#include "accounts/groups/MultiGroupManagerScript.h"
#include "devtools/OptionGroups.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ContentAsset.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro::DebugUtils {

using engine::DebugOption;

/// "Settings/KelvaroDeveloperSettings.json".
class KelvaroDeveloperSettingsSO : public engine::ContentAsset {
public:
    std::string loginBrannoc1, loginBrannoc2;  // ids of accounts to try things with

    // Named here so that the ids can be filled from the settings file.
    FIELDS(loginBrannoc1, loginBrannoc2)
};
REGISTER(KelvaroDeveloperSettingsSO);

namespace {

/// An id is no key: the service decides whether who is signed in may become that user.
DebugOption login(const char* name, std::string KelvaroDeveloperSettingsSO::*setting) {
    const auto signIn = [=] {
        auto& settings = engine::assets().content("Settings/KelvaroDeveloperSettings.json");
        // The cast is to a reference, so content of another type throws `std::bad_cast` instead of
        // giving null.
        const std::string& userId = dynamic_cast<KelvaroDeveloperSettingsSO&>(settings).*setting;
        // An empty id ends in a warning that names the button and the settings file; no sign-in is
        // tried.
        if (userId.empty()) return engine::logWarning("{0}: no id in {1}", name, settings.path());
        if (UserManagerScript::instance) userManager().completion.SignInUserByUserId(userId, {}, {});
    };
    return {name, signIn};
}

// Tells two cases apart that would both look blank: "[error]" is no user manager at all, "[none]"
// an empty value. `read` is a plain function pointer, so the lambdas passed to it can't capture
// anything.
DebugOption userValue(const char* name, int columns, std::string (*read)(UserManagerScript&)) {
    const auto text = [read]() -> std::string {
        if (!UserManagerScript::instance) return "[error]";
        const std::string value = read(userManager());
        return value.empty() ? "[none]" : value;
    };
    return DebugOption::value(name, text, columns);
}

void RemoveFiles() {
    if (!UserManagerScript::instance) return;
    // Signing out comes first, while the files of the players are still loaded.
    userManager().logout();
    userManager().UnloadUserPlayerFiles();
}

}  // namespace

OptionGroup UserOptions() {
    using User = UserManagerScript;
    return {DebugOption::toggle(
                "Multiuser", [] { return User::instance && userManager().UseMultiuser(); },
                [](bool isOn) {
                    if (User::instance) userManager().SetUseMultiuser(isOn);
                }),
            DebugOption::toggle("Show Recent", MultiGroupManagerScript::canShowRecent),
            login("Login Brannoc2", &KelvaroDeveloperSettingsSO::loginBrannoc1),
            login("Login Orvel24", &KelvaroDeveloperSettingsSO::loginBrannoc2),
            {"RemoveFiles", RemoveFiles},
            userValue("userId", 4, [](User& user) { return user.GetCurrentUserId(); }),
            userValue("playerNr", 3,
                      [](User& user) { return user.multiUser().GetCurrentUserAndPlayerNrString(); }),
            userValue("playerName", 3, [](User& user) { return user.pdata().studentsName; }),
            userValue("playerId", 4, [](User& user) { return user.GetCurrentPlayerId(); })};
}

}  // namespace Kelvaro::DebugUtils
