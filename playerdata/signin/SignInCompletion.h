#pragma once

#include "engine/core/Event.h"
#include "engine/tasks/Task.h"
#include "playerdata/FIBResults.h"
#include "playerdata/signin/SignInType.h"

namespace Kelvaro {

class UserManagerScript;

/// What follows a sign-in: the account's records arrive, a student gets their player, and the screen is
/// left. And the roads that do all of it by themselves: links and students' logins.
class SignInCompletion {
public:
    using Result = engine::Task<FIBSignInResult>;

    explicit SignInCompletion(UserManagerScript& user) : user_(user) {}

    /// The second argument: the account is new.
    engine::Event<SignInType, bool> onSignedIn;

    /// For a screen, once a road has worked. It ends on the start screen, or during the first-run screens
    /// on their next one; with a cloud that has gone silent too.
    engine::Task<void> handleSignInWorked(SignInType signInType, std::string playerId = {},
                                          std::string groupId = {});

    /// Where it fails, the screen stays.
    Result SignInRemoteStudent(std::string userName, std::string password);

    // For links; player and group may be empty. Whether it works or not, the start screen follows.

    Result SignInUserByUserToken(const std::string& token, const std::string& playerId,
                                 const std::string& groupId);
    /// The cloud allows this only for the account that is signed in.
    Result SignInUserByUserId(const std::string& userId, const std::string& playerId,
                              const std::string& groupId);

private:
    Result signInById(std::string userId);
    Result followLink(Result signIn, std::string playerId, std::string groupId);
    engine::Task<void> loadAccount(SignInType signInType, std::string playerId, std::string groupId);

    UserManagerScript& user_;
};

}  // namespace Kelvaro
