#pragma once

#include "engine/cloud/DatabaseReference.h"
#include "engine/core/Event.h"
#include "playerdata/cloud/FIBAuthState.h"
#include "playerdata/signin/SignInType.h"

namespace Kelvaro {

class PlayerRecords;

/// Who is signed in. However that changes, and however late, the records follow here.
///
/// Only who signs out leaves the account. Where the service ends the session, as it does after a new
/// password, the account has "lapsed": the children play on as themselves, and all of it goes to the cloud
/// once an adult has signed in again.
class Session {
public:
    Session(const engine::Object& owner, PlayerRecords& records) : owner_(owner), records_(records) {}

    bool firebaseLoaded = false;  // the outside services can be used
    /// A school account that is found signed in doesn't belong on this device.
    bool logoutIfSchoolAccount = false;
    std::string accountMailDomain;  // of the addresses that the cloud makes up for accounts
    engine::CloudUserRef fib_currentUser;
    std::optional<FIBAuthState> fib_lastAuthState;

    /// The records are the new user's already.
    engine::Event<const FIBAuthState&> onChanged;
    /// A family or a school has left this device.
    engine::Event<> onPlayersGone;

    void InitializeFirebase();
    /// Takes in who is signed in now. It does nothing where that is known already.
    void FIBAuthStateChanged();
    /// Afterwards the records are those of a device without an account. No file is erased.
    void logout(bool isAutomatic = false);

    /// The records are those of an account to which nobody is signed in.
    bool hasLapsed() const;
    /// It was a student's own login, and only their school can give them another one.
    bool hasStudentLapsed() const;
    /// While that session lasts, only the passcode gets a device out of its lock.
    bool isLocked() const;
    /// The service isn't the one that has the passcode, as when a school's server had to begin anew.
    bool isLockedOut() const;
    /// Then the session lapses, so that the account's owner can sign in or up.
    void letOwnerIn();
    /// A device that is locked to a student stays with their account, or with its owner's next one where the
    /// service has lost that.
    bool mayEnter(const engine::CloudUserRef& user) const;
    /// The same for an account that doesn't exist yet.
    bool mayFound(const std::string& email) const;

    /// Whoever listens to the cloud for the account goes with it.
    const engine::Object& owner() const { return owner_; }

    bool FIBIsConnected() const;
    /// With an account of their own, not anonymously.
    bool IsFIBUserSignedIn() const { return fib_currentUser && !fib_currentUser->isAnonymous; }
    /// What was begun for `user` may go on.
    bool isStill(const engine::CloudUserRef& user) const;
    std::string fib_currentUserId() const { return fib_currentUser ? fib_currentUser->id : ""; }
    /// Whose groups and players are played with: for a student's login, the teacher's.
    std::string fib_currentOwnerId() const;
    SignInType GetCurrentUserSignedInType() const;
    /// The account was made through the Skolon school platform.
    bool IsCurrentUserSkolonUser() const;

    /// "users/{uid}"
    engine::DatabaseReference GetCurrentUserReference() const;
    /// "{root}/{ownerId}", for one of `CloudNodes`.
    engine::DatabaseReference GetOwnerReference(const char* root) const;
    /// Tells the signed-in account of this device. Nobody hears of a failure.
    engine::Task<void> FIBSendDeviceData() const;

private:
    const engine::Object& owner_;
    PlayerRecords& records_;
    bool fib_isAutomaticLogout = true;  // but while `logout` runs
    bool isLeaving_ = false;            // only while it does
};

}  // namespace Kelvaro
