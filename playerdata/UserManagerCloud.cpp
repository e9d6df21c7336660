// How `UserManagerScript` gets hold of the outside services.

#include <fmt/ranges.h>

#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroServiceSettingsSO.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "playerdata/UserManagerScript.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using engine::cloud;
using engine::logInfo;

void UserManagerScript::setupUserManagerFirebase() {
    logInfo("UM.setupUserManagerFirebase: Initializing Firebase");
    InitializeFirebase();
}

void UserManagerScript::InitializeFirebase() {
    const engine::DatabaseReference root = cloud().database.root();
    fib_rootReference = root;
    fib_usersReference = root.child(CloudNodes::users);
    fib_groupsReference = root.child(CloudNodes::groups);
    fib_groupMembersReference = root.child(CloudNodes::groupMembers);
    fib_oldPlayersReference = root.child(CloudNodes::players);
    fib_zindleTunesReference = root.child(CloudNodes::tunes);

    logInfo("UM.FIBStartConnectionStateCheck");
    cloud().database.connected().listen(*this, [this](const engine::DataSnapshot& snapshot) {
        // Anything but a true value, such as none at all, counts as not connected.
        fib_isConnected = snapshot.value == true;
        logInfo("FIBConnectionStateChanged: isConnected = {0}", fib_isConnected);
    });
    logoutIfSchoolAccount = !lpdata.isOpeningScreenShown && !lpdata.isSchoolAccount;
    if (logoutIfSchoolAccount) logInfo("UM.InitializeFirebase - Logout schooluser if needed - True");
    firebaseLoaded = true;
    // The references are in place by now, so whatever the listener sets off can use them. Its
    // handle is kept because `FIBFirstAuthStateChanged` needs it to stop listening.
    firstAuthListener_ = cloud().auth.listen(*this, [this] { FIBFirstAuthStateChanged(); });
}

/// When this comes late, the device's last account is loaded already; the records follow if it is another.
void UserManagerScript::FIBFirstAuthStateChanged() {
    // One call is enough: a later sign-in through a link calls `takeSignedInUser` itself.
    cloud().auth.stopListening(firstAuthListener_);
    takeSignedInUser();
}

// Copies the cloud's current user into the fields and then makes that user the device's current
// one. The fields come first, so that code run by `SetCurrentRemoteUserId` or `setupUserManager`
// already sees the new state. With nobody signed in the same path runs with an empty id.
void UserManagerScript::takeSignedInUser() {
    fib_currentUser = cloud().auth.currentUser();
    _signInType = FindProviderSignInTypeStatic(fib_currentUser);
    // An anonymous account counts as signed in too; it is told apart further down, where the email
    // and the sign-in event are left out for it.
    firebaseIsBeingUsed = _isUserSignedIn = fib_currentUser != nullptr;
    const std::string userId = fib_currentUser ? fib_currentUser->id : "";
    if (fib_currentUser)
        logInfo("Um.setupUserManager - fib_currentUser set - isAnonymous: {0}",
                fib_currentUser->isAnonymous ? "YES" : "NO");
    logInfo("Um.setupUserManager - call SetCurrentRemoteUserId - {0}", userId);
    // This goes through `changeCurrent`: saves still due are written for the former user first,
    // and once the manager is initialized the records of the new one are loaded.
    SetCurrentRemoteUserId(userId);
    setupUserManager();
    if (!fib_currentUser || fib_currentUser->isAnonymous) return;

    logInfo("UM.old_loadUser - User is already logged in (not anonymous)");
    logInfo("UM.old_loadUser - FIBOnline: {0}", fib_isConnected);
    reportUserEmail(*fib_currentUser);
    KelvaroAnalytics::KAmplitude::logEvent("Sign In Success",
                                           {{"Provider", engine::EnumNames<SignInType>::of(_signInType)}});
    KelvaroAnalytics::KAmplitude::setUserId(userId);
}

void UserManagerScript::logout() {
    logInfo("UM.logout");
    // Asked before the account flags are cleared below, because the answer is needed at the very
    // end.
    const bool hadPlayers = lpdata.IsSchoolOrFamilyAccount();
    cloud().auth.signOut();
    fib_currentUser = nullptr;
    firebaseIsBeingUsed = _isUserSignedIn = false;
    _signInType = SignInType::NotSignedIn;

    ResetCurrentPlayerId();
    SetCurrentPlayerGroupId({});
    // Through `changeCurrent` this writes what is still due for the leaving user before the index
    // forgets the id. Clearing the index first by another way would let a late save note its time
    // with the wrong player.
    SetCurrentUserId({});
    SetCurrentAccountType({});
    SetCurrentRemoteOwnerId({});
    _useMultiuser = lpdata.isSchoolAccount = lpdata.isFamilyAccount = false;
    lpdata.isRemoteStudent = lpdata.isLockedStudent = false;
    SaveLPData();
    // `changeCurrent` refreshes only when the files in use have changed, so a refresh is asked for
    // here in either case.
    RefreshUser();
    if (hadPlayers) call_ShowStartScene(false);
}

void UserManagerScript::reportUserEmail(const engine::CloudUser& user) const {
    std::vector<std::string> emails;
    std::string providerEmail;
    for (const auto& provider : user.providers) {
        emails.push_back(provider.email);
        // The first address that isn't empty wins. With two providers of the current sign-in type,
        // the first without an address, the second one's is taken.
        if (providerEmail.empty() && ProviderIdToSignInType(provider.providerId) == _signInType)
            providerEmail = provider.email;
    }
    logInfo("UM.reportUserEmail - Firebase User email: {0}", user.email);
    logInfo("UM.reportUserEmail - Firebase Providers emails: {0}", fmt::to_string(fmt::join(emails, ",")));
    logInfo("UM.reportUserEmail - Firebase Provider: {0}", _signInType);
    logInfo("UM.reportUserEmail - Firebase Provider Email: {0}", providerEmail);
    if (!user.email.empty()) KelvaroAnalytics::KAmplitude::setUserProperty("email", user.email);
}

engine::Task<void> UserManagerScript::FIBSendDeviceData() {
    // Without a signed-in user there is no node to write to, and the caller gets a finished task
    // rather than an error.
    if (!fib_usersReference || !fib_currentUser) return Task<void>::of();
    const engine::Device& device = engine::device();
    const engine::Json record{{"installData", ""},
                              {"lastUsedDate", engine::Time::date.shortText()},
                              {"fbMessageToken", ""},
                              {"deviceModel", device.model},
                              {"deviceName", device.name},
                              {"deviceUID", device.id},
                              {"operatingSystem", device.system},
                              {"osVersion", device.systemVersion},
                              {"engineVersion", device.app.version}};
    const auto devices = fib_usersReference->child(fib_currentUser->id).child("devices");
    // The entry is keyed by the app's bundle id. The empty continuation drops the reply, which
    // turns the task into one without a result.
    return devices.child(device.app.bundleId).update(record).then([](auto) {});
}

bool UserManagerScript::IsCurrentUserSkolonUser() const {
    const std::string& email = _udata.userEmail;
    // Either the provider says so or the address does, and then both its beginning and its end
    // must fit. The '@' put before the domain keeps out a longer domain that merely ends in the
    // same letters.
    return _udata.provider == "Skolon" ||
           (email.starts_with("skolon+") &&
            email.ends_with('@' + KelvaroServiceSettingsSO::get().accountMailDomain));
}

}  // namespace Kelvaro
