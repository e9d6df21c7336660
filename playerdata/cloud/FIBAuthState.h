#pragma once

#include "engine/cloud/CloudUser.h"

namespace Kelvaro {

/// The user has signed in just as their account was made.
inline bool IsFirstLogin(const engine::CloudUserRef& user) {
    constexpr double longest = 3;  // seconds
    return user && user->lastSignIn >= user->created &&
           user->lastSignIn.secondsSince(user->created) < longest;
}

/// One change of who is signed in.
struct FIBAuthState {
    engine::CloudUserRef user, currentUser;  // before and after
    bool isFirstAuthStateChanged = false;    // it is how the app found things as it started
    bool isAutomaticSignOut = false;         // nobody at this device has asked for it

    bool signedIn() const { return currentUser && currentUser != user; }
    bool signedInUser() const { return signedIn() && !currentUser->isAnonymous; }
    bool signedUpUser() const {
        return signedInUser() && !isFirstAuthStateChanged && IsFirstLogin(currentUser);
    }
    bool signedOutUser() const { return !signedIn() && user && !user->isAnonymous; }
    /// Still signed in from an earlier run.
    bool isResignIn() const { return isFirstAuthStateChanged && signedIn(); }
};

}  // namespace Kelvaro
