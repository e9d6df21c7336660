// A link may hold a token, so none is logged.

#include "app/outside/AppLinks.h"

#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "app/outside/KelvaroAnalytics.h"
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

/// On the start screen, which follows after 15 seconds even where no answer has come.
engine::Routine tellWhereRefused(engine::Task<void> following, engine::CloudUserRef before) {
    constexpr double longest = 16;  // seconds
    const auto isAnswered = [following] { return following.isFinished(); };
    co_await engine::until(isAnswered, longest);
    co_await engine::until([] { return SceneManager::GetActiveScene() != GameManagerScript::loadingScene; });
    const Session& session = userManager().session;
    if (session.fib_currentUser != before) co_return;
    const engine::Ref dialog =
        GameManagerScript::instance->confirmationDialog->make().get<KelvaroNotificationManagerScript>();
    const bool isRefused = following.isFinished() && session.FIBIsConnected();
    dialog->initNotificationWindow({}, {},
                                   LocalizationManager::instance->GetLocalizedValue(
                                       isRefused ? "signin_link_refused" : "account_offline"));
    dialog->hideCancelButton();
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
        openScreen("Deeplink to Advent_Calendar!", "Deeplink to Advent Calendar", "Calendar_Fablink");
    }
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

void AppLinks::followActionLink() {
    logStep("Deeplink to Main Screen!");
    KAmplitude::logEvent("Deeplink to Main Screen after action");
    const KelvaroBranchLinkData& data = kelvaroBranchLinkData;
    const bool isById = data.action == "loginUser" || data.action == "loginPlayer";
    const bool isByToken = data.action == "loginUserWithToken" || data.action == "loginPlayerWithToken";
    if (!game_.userManagerScript || (!isById && !isByToken)) return;

    LoadSceneManagerScript::processingBranchLoginLink = true;
    SceneManager::LoadScene(GameManagerScript::loadingScene);
    const std::string playerId = data.action->starts_with("loginPlayer") ? data.playerId.value_or("") : "";
    const std::string groupId = data.action == "loginUser" ? "" : data.groupId.value_or("");
    SignInCompletion& completion = game_.userManagerScript->completion;
    const engine::CloudUserRef before = game_.userManagerScript->session.fib_currentUser;
    game_.run(tellWhereRefused(
        isById ? completion.SignInUserByUserId(data.userId.value_or(""), playerId, groupId)
               : completion.SignInUserByUserToken(data.token.value_or(""), playerId, groupId),
        before));
}

}  // namespace Kelvaro
