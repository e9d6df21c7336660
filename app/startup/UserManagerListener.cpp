/*
 * Connects the signals of the UserManagerScript to the rest of the app: language, progress, scene
 * changes, notices and analytics. All the wiring happens in onCreate, and most handlers are static
 * and look up the managers when they run, because these may not exist yet or may be gone. The
 * longest path starts with a lost account: a routine waits for the start screen, asks the user and
 * then a parent, and finally has the players brought along.
 */
#include <fmt/ranges.h>

#include "app/GameManagerScript.h"
#include "app/localization/LocalizationManager.h"
#include "app/localization/Worded.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroServiceSettingsSO.h"
#include "app/road/Ask.h"
#include "app/road/DeletionTexts.h"
#include "app/road/LoadSceneManagerScript.h"
#include "app/road/SceneManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

/// Stands beside the `UserManagerScript`, and does for it what takes the app: scenes, language, reports.
class UserManagerListener : public engine::Component {
public:
    void onCreate() override {
        UserManagerScript& user = *object().get<UserManagerScript>();
        // The game manager may be missing here. Where there is one, it gets the link that it needs
        // to reach the player's data.
        if (auto* game = GameManagerScript::FindGameManagerScript()) game->userManagerScript = &user;
        user.session.accountMailDomain = KelvaroServiceSettingsSO::get().accountMailDomain;

        // The language is loaded first, then the progress is refreshed for the new user.
        user.onUserRefreshed.connect(*this, [&user] {
            LoadLocalization(user.GetLocalization());
            call_refreshUserProgress();
        });
        user.onProgressChanged.connect(*this, call_refreshUserProgress);
        user.onMainSceneWanted.connect(*this, OpenMainScene);
        user.onUserCreated.connect(
            *this, [] { KAmplitude::setUserProperty("User Setup Date", engine::Time::date.shortText()); });
        user.session.onChanged.connect(*this, reportUser);
        // A fresh sign-in settles the notice about a deleted account, which the handler of
        // onDeletionKnown puts up under the same subject. Signing in again with isResignIn leaves
        // it standing.
        user.session.onChanged.connect(*this, [](const FIBAuthState& state) {
            AdultNotices* const notices = AdultNotices::find();
            if (notices && state.signedInUser() && !state.isResignIn()) notices->settle("deleted");
        });
        user.services.onDeletionKnown.connect(*this, [](bool isDone) {
            if (AdultNotices* const notices = AdultNotices::find())
                notices->tell("deleted", isDone ? DeletionTexts::done() : DeletionTexts::undone());
        });
        // The routine takes the lost account by value: it outlives this call, and a reference
        // could dangle once it is suspended.
        user.accountKind.onLostAccountFound.connect(
            *this, [this](const auto& lost) { run(askWhoComesAlong(lost)); });
        user.completion.onSignedIn.connect(*this, [](SignInType type, bool isSignUp) {
            KAmplitude::logEvent(
                isSignUp ? "Sign Up Success" : "Sign In Success",
                {{"Message", UserLoggedInViaFromSigninType(type)}, {"Provider", nameOf(type)}});
        });
    }

private:
    using KAmplitude = KelvaroAnalytics::KAmplitude;

    static std::string_view nameOf(SignInType type) { return engine::EnumNames<SignInType>::of(type); }

    static void LoadLocalization(const std::string& localeSetting) {
        engine::logInfo("UM.LoadLocalization - localeSetting = {0}", localeSetting);
        const engine::Ref<LocalizationManager> manager = LocalizationManager::instance;
        if (!manager) return;
        // Before the manager has started, Init takes the place of loading the given setting. The
        // texts are updated either way.
        if (LocalizationManager::HasStarted)
            manager->LoadLocaleSetting(localeSetting);
        else
            manager->Init();  // a link may lead past the loading scene, which does it otherwise
        manager->findAllAndUpdateText();
    }

    static void call_refreshUserProgress() {
        if (GameManagerScript::instance) GameManagerScript::instance->refreshUserProgress();
    }

    static void OpenMainScene(bool useLoadingScene) {
        const engine::Ref<GameManagerScript> game = GameManagerScript::instance;
        if (!game) return;
        // Cleared before the scene is loaded: the link has done its work once the main scene is
        // wanted.
        LoadSceneManagerScript::processingBranchLoginLink = false;
        // Who has signed in by a link, or from the screen that one opens, needs no first-run screens.
        if (userManager().IsUserSignedIn()) game->MarkOpeningScreenShown();
        if (useLoadingScene)
            game->loadSpecificLevelThroughLoadingScene(game->startSceneName,
                                                       engine::ScreenOrientation::LandscapeLeft);
        else
            SceneManagement::SceneManager::LoadScene(game->startSceneName);
    }

    /// On the start screen.
    static engine::Routine askWhoComesAlong(AccountKind::LostAccount lost) {
        // This reference lives in the routine's frame, so the condition below can look at it on
        // each check while the routine is suspended.
        const engine::Ref<GameManagerScript> game = GameManagerScript::instance;
        co_await engine::until(
            [&] { return !game || SceneManagement::SceneManager::GetActiveScene() == game->startSceneName; });
        // The wait also ends when the game manager is gone, so this has to be checked again before
        // asking.
        if (!game) co_return;
        // A family is asked about its children, a school about its classes. A family with two
        // groups of two children gives four names in one list, a school with two groups just the
        // two group names.
        std::vector<std::string> names;  // of a family's children, or a school's classes
        for (const auto& [groupId, group] : lost.groups) {
            if (!userManager().IsFamilyAccount())
                names.push_back(group.name);
            else
                for (const auto& [playerId, player] : group.members) names.push_back(player.name);
        }
        // Two consents are needed: this question and then askParent. Each callback holds its own
        // copy of the account, because the routine has ended by the time an answer comes.
        auto& question = askFirst(
            worded("signup_players_along",
                   "The service no longer knows your earlier account. This device still has: {0}. Shall they "
                   "come along into the new one?",
                   fmt::to_string(fmt::join(names, ", "))),
            [lost] { askParent([lost] { bringAlong(lost); }); });
        question.setConfirmButtonText(worded("yes", "Yes"));
        question.setCancelButtonText(worded("notify_later", "Not now"));
    }

    // Covers the screen while the request runs and takes the cover away first, whatever the
    // result. Success leads to the question of who is playing; of the failures, only a missing
    // connection has a text of its own.
    static void bringAlong(const AccountKind::LostAccount& lost) {
        const engine::Ref cover = &engine::Template::load("templates/accounts/ComingAlong.json")->make();
        userManager().accountKind.bringAlong(lost).then([cover](auto bringing) {
            // The cover may already have gone by the time the answer arrives.
            if (cover) engine::world().destroy(*cover);
            const FIBSaveResult& result = bringing.result();
            if (result.Success()) return userManager().askWhoIsPlaying();
            tell(result.ErrorText() == CloudErrors::noConnection ? offlineText() : somethingWentWrongText());
        });
    }

    static void reportUser(const FIBAuthState& state) {
        // After signing out, events go under the former id with a suffix, so "u7" becomes
        // "u7_logged_out". The id comes from state.user, while the sign-in below uses currentUser.
        if (state.signedOutUser()) KAmplitude::setUserId(state.user->id + "_logged_out");
        if (!state.signedInUser()) return;
        KAmplitude::setUserId(state.currentUser->id);
        if (!state.currentUser->email.empty()) KAmplitude::setUserProperty("email", state.currentUser->email);
        // A renewed sign-in is logged here with its provider alone, which is read from the session
        // because the state doesn't pass a sign-in type along.
        if (state.isResignIn())
            KAmplitude::logEvent("Sign In Success",
                                 {{"Provider", nameOf(userManager().session.GetCurrentUserSignedInType())}});
    }
};

REGISTER(UserManagerListener);

}  // namespace Kelvaro
