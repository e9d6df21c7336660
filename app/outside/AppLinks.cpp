// A link may hold a token, so none is logged.

#include "app/outside/AppLinks.h"

#include "app/GameManagerScript.h"
#include "app/localization/Worded.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Ask.h"
#include "app/road/LoadSceneManagerScript.h"
#include "app/road/SceneHelper.h"
#include "app/road/SceneManager.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;
using SceneManagement::SceneManager;

namespace {

// Callers here pass fixed texts only, so nothing out of a link gets into the log this way.
void logStep(std::string_view text) { engine::logInfo("GM.CallbackWithBranchUniversalObject - {0}", text); }

// Gathers the link's own Source_ fields and the service's properties into one object. As an object
// it is kept by `KAmplitude::setUserProperty` itself and not handed on to the other services.
void reportSource(const KelvaroBranchLinkData& data, const engine::DeepLink& link) {
    engine::Json source;
    if (data.Source_channel) source["Source_channel"] = *data.Source_channel;
    if (data.Source_campaign) source["Source_campaign"] = *data.Source_campaign;
    if (data.Source_tags) source["Source_tags"] = *data.Source_tags;
    constexpr std::pair<const char*, const char*> reportedAs[] = {{"tags", "Tags"},
                                                                  {"feature", "Feature"},
                                                                  {"alias", "Alias"},
                                                                  {"channel", "Channel"},
                                                                  {"stage", "Stage"}};
    // A property "channel" is reported as "Channel", beside a "Source_channel" and not in its
    // place.
    for (const auto& [property, name] : reportedAs)
        if (auto found = link.properties.find(property); found != link.properties.end())
            source[name] = found->second;
    // The object is null until the first entry is put in, so a link without a source leaves the
    // earlier property as it was.
    if (!source.is_null()) KAmplitude::setUserProperty("SourceAttributes", source);
}

/// The service allows it only to whoever is signed in to that account.
bool isById(const KelvaroBranchLinkData& link) {
    // A missing action equals none of these texts, so it needs no check of its own.
    return link.action == "loginUser" || link.action == "loginPlayer";
}
bool isByToken(const KelvaroBranchLinkData& link) {
    return link.action == "loginUserWithToken" || link.action == "loginPlayerWithToken";
}

/// It stays until the sign-in moves on.
void openLoadingScene() {
    LoadSceneManagerScript::processingBranchLoginLink = true;
    SceneManager::LoadScene(GameManagerScript::loadingScene);
}

// For a valid token only: the name comes from the service's answer about the token, not from the
// link.
std::string whereTo(const FIBVerifyTokenResult& token) {
    return token.isStudent ? worded("signin_link_student",
                                    "This link signs this device in as the student {0}.", token.accountName)
                           : worded("signin_link_account",
                                    "This link signs this device in to the account {0}.", token.accountName);
}

/// What becomes of the play on this device.
std::string wayBack(const UserManagerScript& user, const std::string& newPlayer) {
    // The first case that applies gives the text. Empty means that the question names only where
    // the link leads.
    const std::string& account = user.whoPlays().userId;
    if (user.session.hasStudentLapsed())
        return SceneHelper::whatStudentLeavesTo(newPlayer).empty()
                   ? ""
                   : worded("student_other_link",
                            "This is a new login, without what {0} has won here. To keep that, tap Cancel, "
                            "then “{0}” in the menu, then “Sign in or up”, and create an account.",
                            user.pdata().studentsName);
    // This has to come before the texts below, which promise that the play is kept.
    if (std::string loss = SceneHelper::whatIsLost(); !loss.empty()) return loss;
    return account.empty()
               ? worded("signin_link_back", "What was played here is kept, and back once you sign out again.")
               : worded("signin_link_back_account",
                        "What was played here is kept, and back once you sign in to your own account again.");
}

bool isSkolonUserHere(const UserManagerScript& user) {
    // A lapsed session doesn't count, so that the link can renew it.
    return user.IsCurrentUserSkolonUser() && !user.session.hasLapsed();
}

/// The printed code of the student who is playing.
bool isOwnCode(const UserManagerScript& user, const KelvaroBranchLinkData& link) {
    // A link without a player is compared as an empty id.
    return user.IsRemotePlayer() && isByToken(link) && user.IsCurrentPlayerId(link.playerId.value_or(""));
}

void openScreen(const char* said, const char* event, const char* scene) {
    logStep(said);
    KAmplitude::logEvent(event);
    SceneManager::LoadScene(scene);
}

}  // namespace

void AppLinks::listen() {
    // The callback uses this object, which therefore has to live as long as links can arrive.
    engine::links().listen(game_,
                           [this](const engine::DeepLink& link) { CallbackWithBranchUniversalObject(link); });
}

void AppLinks::CallbackWithBranchUniversalObject(const engine::DeepLink& link) {
    if (!link.error.empty()) {
        engine::logError("GM.CallbackWithBranchUniversalObject - Branch Error: {0}", link.error);
        return;
    }
    // Replaces the last link's data, even if this one leads nowhere. After an error, above, the
    // old data stays.
    kelvaroBranchLinkData = KelvaroBranchLinkData::of(link);
    const KelvaroBranchLinkData& data = kelvaroBranchLinkData;
    reportSource(data, link);
    // This comes before the check for a locked player, which stops only what leads to a sign-in.
    if (data.OpenScreen == "Advent_Calendar") {
        game_.MarkOpeningScreenShown();
        logStep("Deeplink to Advent_Calendar!");
        KAmplitude::logEvent("Deeplink to Advent Calendar");
        // It shows what the player has done, so their record has to be there.
        game_.loadSpecificLevelThroughLoadingScene("Calendar_Fablink",
                                                   engine::ScreenOrientation::LandscapeLeft);
    }
    const auto& user = game_.userManagerScript;
    // A non-empty action counts even if it is unknown here, so a locked device doesn't follow it
    // either.
    const bool leadsToSignIn =
        data.OpenScreen == "SignUpScreen" || data.SkolonLogin || (data.action && !data.action->empty());
    if (leadsToSignIn && user && user->IsLockedPlayer())
        return tell(worded("profile_locked",
                           "This device is locked to one student. The teacher's passcode opens it."));
    // The first match wins: a link with "SignUpScreen" and the action "loginUser" opens the login
    // screen and leaves the action alone.
    if (data.OpenScreen == "NotificationScreen")
        openScreen("Deeplink to Notification Screen!", "Deeplink to Notification Screen",
                   "NotificationScreen");
    else if (data.OpenScreen == "SignUpScreen")
        openScreen("Deeplink to Login Screen!", "Deeplink to Login Screen", "LoginScreen");
    else if (data.SkolonLogin)
        followSkolonLink();
    else if (data.action && !data.action->empty())
        followActionLink();
}

void AppLinks::followSkolonLink() {
    logStep("SKOLON Deeplink to Login Screen and login skolon user!");
    KAmplitude::logEvent("Skolon Login Deeplink");
    const auto& user = game_.userManagerScript;
    if (user && isSkolonUserHere(*user))
        logStep("Skolon User already logged in");
    else
        beginSignIn();
}

void AppLinks::followActionLink() {
    logStep("Deeplink to Main Screen!");
    KAmplitude::logEvent("Deeplink to Main Screen after action");
    // Any other action has been counted above and does nothing more.
    if (isById(kelvaroBranchLinkData) || isByToken(kelvaroBranchLinkData)) beginSignIn();
}

void AppLinks::beginSignIn() {
    // `isSigningIn_` is set only once `signIn` has called the service. While a question is still
    // open it is false, and the new link may replace it.
    if (!game_.userManagerScript || isSigningIn_) return;
    game_.stop(following_);  // with the loading scene its question goes, too
    // The routine gets its own copy of the link, as the next one overwrites
    // `kelvaroBranchLinkData` while this one waits.
    following_ = game_.run(askBeforeSignIn(kelvaroBranchLinkData));
}

/// Whoever plays here would find themselves in somebody else's account.
engine::Routine AppLinks::askBeforeSignIn(KelvaroBranchLinkData link) {
    UserManagerScript& user = *game_.userManagerScript;
    // Noted before the wait, after which it could no longer be told. It decides whether the
    // loading scene is opened here or further down, so that it isn't loaded twice.
    const bool isStarting = !user.IsInitialized();
    if (isStarting) openLoadingScene();
    co_await engine::until([&user] { return user.IsInitialized(); });
    if (isOwnCode(user, link)) {
        // It is needed only where the school has ended the session, as the service says with any answer.
        constexpr double longest = 3;  // seconds
        // The result isn't read: what counts is whether the answer has made the session lapse.
        // Without one in three seconds, the session is taken as it is known here.
        const auto checking = user.services.FIBVerifyTokenAsync(link.token.value_or(""));
        co_await engine::until([checking] { return checking.isFinished(); }, longest);
        if (!user.session.hasLapsed()) {
            // The student is signed in already and just plays on. Only a start that still stands
            // in the loading scene has to be led out of it, unless it is leaving by itself.
            const bool isLoadingShown = SceneManager::GetActiveScene() == GameManagerScript::loadingScene;
            if (isLoadingShown && !engine::scenes().isLeaving()) user.goToMainMenu();
            co_return;
        }
    }
    if (!isStarting) openLoadingScene();
    // `followSkolonLink` has asked this too, but perhaps before the user was initialized.
    if (link.SkolonLogin && isSkolonUserHere(user)) co_return user.goToMainMenu();
    // A copy, because it is compared after further waits.
    const std::string here = user.whoPlays().userId;
    const bool isInUse = !here.empty() || user.hasPlayWithoutAccount();
    // With no account and no play there is nothing to ask about.
    if (!isInUse || isById(link)) co_return signIn(link);

    std::string where =
        worded("signin_link_skolon", "This link signs this device in at the school platform Skolon.");
    if (!link.SkolonLogin) {
        // The token is checked before the question, which needs the account's name. This wait has
        // no limit, and the loading scene is shown meanwhile.
        const auto checking = user.services.FIBVerifyTokenAsync(link.token.value_or(""));
        co_await engine::until([checking] { return checking.isFinished(); });
        // No success means that no answer came; a refused token is an answer with `valid` false.
        if (!checking.result().Success()) {
            tell(offlineText());
            co_return user.goToMainMenu();
        }
        const FIBVerifyTokenResult& token = checking.result().Value();
        // Without an account `here` is empty, and two empty texts must not pass for the same
        // account.
        const bool isHere = !here.empty() && engine::textIn(token.tokenData, "uid") == here;
        if (isHere || !token.valid) co_return signIn(link);  // which says why a token doesn't work
        where = whereTo(token);
    }
    user.goToMainMenu();
    // A dialog opened earlier would go with the loading scene.
    co_await engine::until([this] { return SceneManager::GetActiveScene() == game_.startSceneName; });
    const std::string player = link.playerId.value_or(""), after = wayBack(user, player);
    // The routine ends before anybody answers, so both steps hold copies of the link. Nothing is
    // signed in until the player has agreed and `askParent` has let it through; on Cancel they are
    // in the main menu already.
    auto& dialog = askFirst(after.empty() ? where : where + '\n' + after, [this, link] {
        askParent([this, link] {
            openLoadingScene();
            signIn(link);
        });
    });
    if (!SceneHelper::whatStudentLeavesTo(player).empty())
        dialog.setConfirmButtonText(worded("signin_without_it", "Sign in without it"));
}

void AppLinks::signIn(const KelvaroBranchLinkData& link) {
    // The login screen takes over from here. `isSigningIn_` stays false, so another link can still
    // be followed.
    if (link.SkolonLogin) {
        signInSkolonUserDeeplink = true;
        SceneManager::LoadScene("LoginScreen");
        return;
    }
    isSigningIn_ = true;
    // The action is set here: without "SkolonLogin" only the four sign-in actions get this far.
    // "loginUserWithToken" with player "7" and group "3" passes an empty player and "3";
    // "loginPlayer" passes both.
    const std::string playerId = link.action->starts_with("loginPlayer") ? link.playerId.value_or("") : "";
    const std::string groupId = link.action == "loginUser" ? "" : link.groupId.value_or("");
    SignInCompletion& completion = game_.userManagerScript->completion;
    const auto following = isByToken(link)
                               ? completion.SignInUserByUserToken(link.token.value_or(""), playerId, groupId)
                               : completion.SignInUserByUserId(link.userId.value_or(""), playerId, groupId);
    following.then([this](const auto& ended) {
        // Cleared before any return, or every later sign-in link would be ignored.
        isSigningIn_ = false;
        const FIBSignInResult& result = ended.result();
        if (result.DidSignInWork()) return;
        // A missing connection is told first, as it says nothing about the link. The text about a
        // refused link is left for when a server has been asked.
        if (result.ErrorText() == CloudErrors::noConnection) return tell(offlineText());
        if (engine::cloud().isOnThisDevice()) return tell(whoWasAskedText());
        tell(worded("signin_link_refused",
                    "This link no longer signs you in. Sign in yourself, or ask for a new link.") +
             "\n" + whoWasAskedText());
    });
}

}  // namespace Kelvaro
