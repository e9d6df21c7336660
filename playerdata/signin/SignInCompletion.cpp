/*
 * Brings a student's login or a link to a signed-in account and then on to the main menu. Both get
 * the account through `user_.signIn` and, once that has worked, go through `handleSignInWorked`,
 * which lets `loadAccount` finish before it leaves the screen. A failed link goes to the main menu
 * as well, while a failed student login only hands back its result.
 */
#include "playerdata/signin/SignInCompletion.h"

#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::Task;
using engine::tasks;

namespace {

constexpr double longestLoad = 5;  // seconds

}  // namespace

Task<void> SignInCompletion::handleSignInWorked(SignInType signInType, std::string playerId,
                                                std::string groupId) {
    engine::logInfo("UM.handleSignInWorked - Started");
    user_.force_showStartScene = false;
    co_await loadAccount(signInType, playerId, groupId);
    // Asked only now, since `loadAccount` may have changed who plays.
    user_.force_showStartScene = user_.IsRemotePlayer();
    if (IOnboarding* onboarding = user_.TryGetOnboardingQuorvanManager())
        onboarding->accountCreated = user_.IsUserSignedIn();
    user_.goToMainMenu();
    user_.dismissSpinner();
}

Task<void> SignInCompletion::loadAccount(SignInType signInType, std::string playerId, std::string groupId) {
    const CloudUserRef user = user_.session.fib_currentUser;
    // Whichever comes first ends the wait, so what follows can run with the kind of account still
    // undecided.
    co_await engine::firstOf(user_.accountKind.decision(), tasks().delay(patience));
    // Another account may have taken over during the wait. Then no event is raised and no player
    // chosen, but `handleSignInWorked` still goes on to the main menu.
    if (!user_.session.isStill(user)) co_return;
    // Listeners hear of the sign-in before a student's player is set and the groups are fetched.
    onSignedIn(signInType, IsFirstLogin(user));

    if (!playerId.empty() && !user_.IsFamilyAccount() && !user_.IsLockedPlayer()) {
        WhoPlays who = user_.whoPlays();
        who.isRemoteStudent = true;
        who.groupId = groupId;
        who.playerId = playerId;
        user_.play(who);
        user_.asksWhoIsPlaying = false;
        co_await user_.groups.FetchPlayerGroups(patience);
        co_await user_.groups.FetchPlayerGroupMembers(groupId, patience);
        user_.RefreshUser();
    }
    co_await user_.sync.waitUntilIdle(longestLoad);
}

// Students

SignInCompletion::Result SignInCompletion::SignInRemoteStudent(std::string userName, std::string password) {
    const auto login =
        co_await user_.services.FIBValidateRemoteLoginAndGetUserInformation(userName, password);
    if (!login.Success()) co_return FIBSignInResult::Create(login.ErrorText(), nullptr);
    const FIBSignInResult result = co_await signInById(login.Value().uid);
    if (result.DidSignInWork())
        co_await handleSignInWorked(SignInType::Kelvaro, login.Value().pid, login.Value().gid);
    co_return result;
}

// Trades the id for a token and signs in with that. If no token comes, its error text is the
// result.
SignInCompletion::Result SignInCompletion::signInById(std::string userId) {
    const auto token = co_await user_.services.FIBCreateUserToken(userId);
    if (!token.Success()) co_return FIBSignInResult::Create(token.ErrorText(), nullptr);
    co_return co_await user_.signIn.SignInFirebaseUserWithToken(token.Value());
}

// Links

SignInCompletion::Result SignInCompletion::SignInUserByUserToken(const std::string& token,
                                                                 const std::string& playerId,
                                                                 const std::string& groupId) {
    return followLink(user_.signIn.SignInFirebaseUserWithToken(token), playerId, groupId);
}

SignInCompletion::Result SignInCompletion::SignInUserByUserId(const std::string& userId,
                                                              const std::string& playerId,
                                                              const std::string& groupId) {
    return followLink(signInById(userId), playerId, groupId);
}

// Takes the ids by value: it is a coroutine, and its callers' references may be gone by the time
// `signIn` ends.
SignInCompletion::Result SignInCompletion::followLink(Result signIn, std::string playerId,
                                                      std::string groupId) {
    const FIBSignInResult result = co_await signIn;
    if (result.DidSignInWork()) {
        // The link itself doesn't tell the type of sign-in, so the session is asked, which knows
        // it only after the sign-in.
        co_await handleSignInWorked(user_.session.GetCurrentUserSignedInType(), playerId, groupId);
    } else {
        engine::logWarning("UM.SignInUserByUserToken - {0}", *result.ErrorText());
        user_.goToMainMenu();
    }
    co_return result;
}

}  // namespace Kelvaro
