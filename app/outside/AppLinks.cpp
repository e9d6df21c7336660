// A link may hold a token, so none is logged.

#include "app/outside/AppLinks.h"

#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "app/localization/Worded.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/IParentalGate.h"
#include "app/road/KelvaroNotificationManagerScript.h"
#include "app/road/LoadSceneManagerScript.h"
#include "app/road/SceneManager.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;
using SceneManagement::SceneManager;

namespace {

void logStep(std::string_view text) { engine::logInfo("GM.CallbackWithBranchUniversalObject - {0}", text); }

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
    for (const auto& [property, name] : reportedAs)
        if (auto found = link.properties.find(property); found != link.properties.end())
            source[name] = found->second;
    if (!source.is_null()) KAmplitude::setUserProperty("SourceAttributes", source);
}

void openScreen(const char* said, const char* event, const char* scene) {
    logStep(said);
    KAmplitude::logEvent(event);
    SceneManager::LoadScene(scene);
}

/// Over the start screen.
KelvaroNotificationManagerScript& openQuestion(const std::string& question, std::function<void()> confirmed) {
    auto& dialog =
        *GameManagerScript::instance->confirmationDialog->make().get<KelvaroNotificationManagerScript>();
    dialog.initNotificationWindow(std::move(confirmed), {}, question);
    return dialog;
}

/// On the start screen, which follows after 15 seconds even where no answer has come.
engine::Routine tellWhereRefused(engine::Task<void> following, engine::CloudUserRef before) {
    constexpr double longest = 16;  // seconds
    const auto isAnswered = [following] { return following.isFinished(); };
    co_await engine::until(isAnswered, longest);
    co_await engine::until([] { return SceneManager::GetActiveScene() != GameManagerScript::loadingScene; });
    const Session& session = userManager().session;
    if (session.fib_currentUser != before) co_return;
    const bool isRefused = following.isFinished() && session.FIBIsConnected();
    const char* const reason = isRefused ? "signin_link_refused" : "account_offline";
    openQuestion(LocalizationManager::instance->GetLocalizedValue(reason), {}).hideCancelButton();
}

}  // namespace

void AppLinks::listen() {
    engine::links().listen(game_,
                           [this](const engine::DeepLink& link) { CallbackWithBranchUniversalObject(link); });
}

void AppLinks::CallbackWithBranchUniversalObject(const engine::DeepLink& link) {
    if (!link.error.empty()) {
        engine::logError("GM.CallbackWithBranchUniversalObject - Branch Error: {0}", link.error);
        return;
    }
    kelvaroBranchLinkData = KelvaroBranchLinkData::of(link);
    const KelvaroBranchLinkData& data = kelvaroBranchLinkData;
    reportSource(data, link);
    if (data.OpenScreen == "Advent_Calendar") {
        game_.MarkOpeningScreenShown();
        logStep("Deeplink to Advent_Calendar!");
        KAmplitude::logEvent("Deeplink to Advent Calendar");
        // It shows what the player has done, so their record has to be there.
        game_.loadSpecificLevelThroughLoadingScene("Calendar_Fablink",
                                                   engine::ScreenOrientation::LandscapeLeft);
    }
    const auto& user = game_.userManagerScript;
    const bool leadsToSignIn =
        data.OpenScreen == "SignUpScreen" || data.SkolonLogin || (data.action && !data.action->empty());
    if (leadsToSignIn && user && user->IsLockedPlayer()) return tellOfLock();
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
    if (user && user->IsCurrentUserSkolonUser()) {
        logStep("Skolon User already logged in");
        return;
    }
    signInSkolonUserDeeplink = true;
    SceneManager::LoadScene("LoginScreen");
}

void AppLinks::tellOfLock() {
    openQuestion(
        worded("profile_locked", "This device is locked to one student. The teacher's passcode opens it."),
        {})
        .hideCancelButton();
}

void AppLinks::followActionLink() {
    logStep("Deeplink to Main Screen!");
    KAmplitude::logEvent("Deeplink to Main Screen after action");
    const std::string& action = *kelvaroBranchLinkData.action;
    const auto& user = game_.userManagerScript;
    const bool isById = action == "loginUser" || action == "loginPlayer";
    const bool isByToken = action == "loginUserWithToken" || action == "loginPlayerWithToken";
    if (!user || (!isById && !isByToken)) return;
    const bool isInUse = user->IsUserSignedIn() || user->session.hasLapsed() || user->hasPlayWithoutAccount();
    if (isByToken && isInUse)
        game_.run(askFirst());
    else
        signIn();
}

/// Whoever plays here would find themselves in somebody else's account.
engine::Routine AppLinks::askFirst() {
    const UserManagerScript& user = *game_.userManagerScript;
    const auto checking = user.services.FIBVerifyTokenAsync(kelvaroBranchLinkData.token.value_or(""));
    if (SceneManager::GetActiveScene() != game_.startSceneName) SceneManager::LoadScene(game_.startSceneName);
    co_await engine::until([this, checking] {
        return checking.isFinished() && SceneManager::GetActiveScene() == game_.startSceneName;
    });
    if (!checking.result().Success()) {  // and nobody could say into which account it leads
        openQuestion(offlineText(), {}).hideCancelButton();
        co_return;
    }
    const FIBVerifyTokenResult& link = checking.result().Value();
    if (!link.valid) {
        signIn();  // which says why it doesn't work
        co_return;
    }
    openQuestion(
        worded("signin_link_question",
               "This link signs this device in to the account {0}. What was played here is kept, and back "
               "once you sign out again.",
               link.accountName),
        [this] { IParentalGate::askBefore([this] { signIn(); }); });
}

void AppLinks::signIn() {
    LoadSceneManagerScript::processingBranchLoginLink = true;
    SceneManager::LoadScene(GameManagerScript::loadingScene);
    const KelvaroBranchLinkData& data = kelvaroBranchLinkData;
    const std::string playerId = data.action->starts_with("loginPlayer") ? data.playerId.value_or("") : "";
    const std::string groupId = data.action == "loginUser" ? "" : data.groupId.value_or("");
    SignInCompletion& completion = game_.userManagerScript->completion;
    const engine::CloudUserRef before = game_.userManagerScript->session.fib_currentUser;
    const bool isByToken = data.action->ends_with("WithToken");
    game_.run(tellWhereRefused(
        isByToken ? completion.SignInUserByUserToken(data.token.value_or(""), playerId, groupId)
                  : completion.SignInUserByUserId(data.userId.value_or(""), playerId, groupId),
        before));
}

}  // namespace Kelvaro
