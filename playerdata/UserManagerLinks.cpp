// How `UserManagerScript` signs in with what a login link holds.

#include "app/road/LoadSceneManagerScript.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::cloud;

namespace {

// The id is taken by value because the coroutine may still be waiting when the caller's string is
// gone.
engine::Task<std::string> tokenFor(std::string userId) {
    engine::Json request{{"uid", userId}};
    const engine::Json reply = co_await cloud().call("createUserToken", std::move(request));
    co_return reply.value("token", "");
}

// Takes the token as a task, so that a token still to be fetched and one already at hand go the
// same way.
engine::Task<void> signInWith(engine::Task<std::string> token) {
    engine::CloudCredential credential{engine::CloudCredential::customToken};
    credential.secret = co_await token;
    co_await cloud().auth.signIn(std::move(credential));
}

}  // namespace

void UserManagerScript::SignInUserByUserId(const std::string& userId, const std::string& playerId,
                                           const std::string& groupId) {
    run(finishLinkSignIn(signInWith(tokenFor(userId)), playerId, groupId));
}

void UserManagerScript::SignInUserByUserToken(const std::string& token, const std::string& playerId,
                                              const std::string& groupId) {
    run(finishLinkSignIn(signInWith(Task<std::string>::of(token)), playerId, groupId));
}

engine::Routine UserManagerScript::finishLinkSignIn(Task<void> signIn, std::string playerId,
                                                    std::string groupId) {
    constexpr double longest = 15;  // seconds that a child looks at the loading picture
    co_await engine::until([&] { return signIn.isFinished(); }, longest);
    try {
        // The wait ends after 15 seconds even without an answer; throwing then sends the timeout
        // down the same path as a failed sign-in.
        if (!signIn.isFinished()) throw std::runtime_error("no answer");
        signIn.result();
        takeSignedInUser();
        // The player can be chosen only after `takeSignedInUser` has switched the user. The group
        // is set before the player, because setting the player may load records and ask for a
        // refresh.
        if (UseMultiuser() && !playerId.empty()) {
            SetCurrentPlayerGroupId(groupId);
            SetCurrentPlayerId(playerId);
        }
    } catch (const std::exception& error) {
        engine::logError("UM.SignInUserByUserToken - Token error: {0}", error.what());
    }
    // Reached after success and failure alike, so the flag is cleared and the child gets to the
    // menu either way.
    LoadSceneManagerScript::processingBranchLoginLink = false;
    goToMainMenu();
}

}  // namespace Kelvaro
