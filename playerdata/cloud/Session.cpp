#include "playerdata/cloud/Session.h"

#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/text/TypedAddress.h"
#include "playerdata/PlayerRecords.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using engine::cloud;
using engine::logInfo;

void Session::InitializeFirebase() {
    if (std::exchange(firebaseLoaded, true)) return;
    logoutIfSchoolAccount = !records_.lpdata.isOpeningScreenShown && !records_.IsSchoolAccount();
    if (logoutIfSchoolAccount) logInfo("UM.InitializeFirebase - Logout schooluser if needed - True");
    cloud().auth.listen(owner_, [this] { FIBAuthStateChanged(); });
}

void Session::FIBAuthStateChanged() {
    const engine::CloudUserRef current = cloud().auth.currentUser();
    if (fib_lastAuthState && current == fib_currentUser) return;
    if (current && !mayEnter(current)) return cloud().auth.signOut();
    const FIBAuthState state{fib_currentUser, current, !fib_lastAuthState,
                             !current && fib_currentUser && fib_isAutomaticLogout};
    fib_lastAuthState = state;
    fib_currentUser = current;
    logInfo("UM.FIBAuthStateChanged - signed in: {0} - FIBOnline: {1}", IsFIBUserSignedIn(),
            FIBIsConnected());

    const bool hadPlayers = records_.IsSchoolOrFamilyAccount();
    if (IsFIBUserSignedIn())  // until the cloud says what kind of account it is, it is what it was here
        records_.SetCurrentRemoteUserId(fib_currentUser->id);
    else if (isLeaving_ || current)
        records_.SetCurrentRemoteUserId({});
    else if (hasLapsed())       // perhaps while the app was closed
        records_.doubtCloud();  // it may have gone back to a backup that is older than this session
    onChanged(state);
    if (isLeaving_ && hadPlayers) onPlayersGone();
}

bool Session::hasLapsed() const {
    return fib_lastAuthState && !IsFIBUserSignedIn() && !records_.GetCurrentUserId().empty();
}

bool Session::hasStudentLapsed() const { return hasLapsed() && records_.IsRemotePlayer(); }

bool Session::isLocked() const { return IsFIBUserSignedIn() && records_.IsLockedPlayer(); }

bool Session::isLockedOut() const { return isLocked() && cloud().isOtherService(); }

void Session::letOwnerIn() {
    if (isLockedOut()) cloud().auth.signOut();
}

bool Session::mayEnter(const engine::CloudUserRef& user) const {
    return records_.lpdata.userId == user->id || mayFound(user->email);
}

bool Session::mayFound(const std::string& email) const {
    if (!records_.IsLockedPlayer()) return true;
    return !email.empty() && engine::isSameAddress(email, records_.udata().userEmail);
}

void Session::logout(bool isAutomatic) {
    logInfo("UM.logout type: {0}", GetCurrentUserSignedInType());
    cloud().providers.cancel();
    if (cloud().isOtherService()) records_.doubtCloud();  // it has nothing of what was sent to the one before
    cloud().auth.signOut();
    fib_isAutomaticLogout = isAutomatic;
    isLeaving_ = true;
    if (hasLapsed()) fib_lastAuthState.reset();
    FIBAuthStateChanged();
    isLeaving_ = false;
    fib_isAutomaticLogout = true;
}

bool Session::FIBIsConnected() const { return firebaseLoaded && cloud().isConnected(); }

bool Session::isStill(const engine::CloudUserRef& user) const {
    return user && user == fib_currentUser && user == cloud().auth.currentUser();
}

std::string Session::fib_currentOwnerId() const {
    const std::string owner = records_.GetCurrentRemoteOwnerId();
    return owner.empty() ? fib_currentUserId() : owner;
}

SignInType Session::GetCurrentUserSignedInType() const {
    const SignInType type = FindProviderSignInTypeStatic(fib_currentUser);
    const bool mayBeSkolon = type == SignInType::Kelvaro || type == SignInType::NotSignedIn;
    return mayBeSkolon && IsCurrentUserSkolonUser() ? SignInType::Skolon : type;
}

bool Session::IsCurrentUserSkolonUser() const {
    const std::string& email = records_.udata().userEmail;
    return records_.udata().provider == "Skolon" ||
           (email.starts_with("skolon+") && email.ends_with('@' + accountMailDomain));
}

engine::DatabaseReference Session::GetCurrentUserReference() const {
    return cloud().database.root().child(CloudNodes::users).child(fib_currentUserId());
}

engine::DatabaseReference Session::GetOwnerReference(const char* root) const {
    return cloud().database.root().child(root).child(fib_currentOwnerId());
}

engine::Task<void> Session::FIBSendDeviceData() const {
    if (!fib_currentUser) return engine::Task<void>::of();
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
    return GetCurrentUserReference()
        .child("devices")
        .child(device.app.bundleId)
        .update(record)
        .then([](auto) {});
}

}  // namespace Kelvaro
