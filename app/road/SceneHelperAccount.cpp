// What `SceneHelper` does to the account: signing in and out, starting anew.

#include <fmt/ranges.h>

#include "app/GameManagerScript.h"
#include "app/localization/Worded.h"
#include "app/road/Ask.h"
#include "app/road/DeletionTexts.h"
#include "app/road/SceneHelper.h"
#include "app/road/SceneManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

using engine::logInfo;
using SceneManagement::SceneManager;

namespace {

// Splits a span into units, the largest first, and leaves out those that come to nothing. For
// 86700 seconds, one day leaves 300, the hours give 0 and are skipped, and five minutes use up the
// rest: "1 day, 5 minutes". The span must not be negative, since counts below zero would be
// dropped as well.
std::string spanText(long seconds) {
    constexpr std::pair<const char*, long> units[]{
        {"day", 86400}, {"hour", 3600}, {"minute", 60}, {"second", 1}};
    std::vector<std::string> parts;
    for (const auto& [unit, length] : units) {
        const long count = seconds / length;
        seconds %= length;
        if (count > 0) parts.push_back(fmt::format("{} {}{}", count, unit, count == 1 ? "" : "s"));
    }
    // Only a span of zero gets here without any part.
    return parts.empty() ? "0 seconds" : fmt::to_string(fmt::join(parts, ", "));
}

// Gives what is to be added at the end of a question. Each part brings its own line break, so
// none, one or both can follow. Other devices are mentioned only if somebody is signed in and the
// cloud isn't just this device.
std::string whatElseGoes(const UserManagerScript& user, bool hasTakenPlay) {
    const bool isOnOtherDevices = !user.whoPlays().userId.empty() && !engine::cloud().isOnlyHere();
    return (hasTakenPlay ? "\n" + DeletionTexts::earlierPlayToo() : "") +
           (isOnOtherDevices ? "\n" + DeletionTexts::everywhere() : "");
}

/// Deleted on another device. A student's that the school has deleted isn't their own.
bool isOwnAccountGone(const UserManagerScript& user) {
    return !user.IsRemotePlayer() && user.services.isAccountGone();
}

void openSignIn() {
    // Both flags are set before the scene is loaded. `LoadSceneManagerScript` opens the same scene
    // with `onboardingThroughSignIn` false, so the flag tells a wish to sign in from a first
    // start.
    if (auto* user = SceneHelper::userManagerScript()) user->udata().SetOpeningScreenShown(false);
    UserManagerScript::onboardingThroughSignIn = true;
    SceneManager::LoadScene("Onboarding_Quorvan_Current");
}

}  // namespace

// Signing in and out

void SceneHelper::goToLoginScreen() {
    if (auto* user = userManagerScript()) user->session.letOwnerIn();
    if (gameManagerScript()) openSignIn();
}

void SceneHelper::goFromLoginScreenBackToMainMenu() {
    auto* game = gameManagerScript();
    // Only a login screen that lies over a paused main scene can simply be taken off. In all other
    // cases there is nothing beneath to return to, and the start screen is loaded.
    if (!game || !game->mainScenePaused || !game->topGO) return quitGameAndGoToGameSelection();
    game->resumeMainScrene();
    SceneManager::UnloadSceneAsync("LoginScreen");
}

std::string SceneHelper::whatStudentLeaves() {
    const auto* user = userManagerScript();
    // There is something to warn of only if the student's login has lapsed and something has been
    // won with it.
    if (!user || !user->session.hasStudentLapsed() || !user->pdata().hasWon()) return {};
    return worded(
        "student_left",
        "{0}’s login from school no longer works. If you leave it, the stars come back only with a new "
        "one from the teacher, and not if the school has deleted {0}. To keep them, make an account of "
        "your own first, by “Sign in or up”.",
        user->pdata().studentsName);
}

std::string SceneHelper::whatStudentLeavesTo(const std::string& playerId) {
    const auto* user = userManagerScript();
    // The user needs no test of its own: without one the first text is empty, and the condition
    // ends there. A new login of the same player takes nothing away, so it gets no warning either.
    if (whatStudentLeaves().empty() || user->IsCurrentPlayerId(playerId)) return {};
    return worded(
        "student_other",
        "This is a new login, without what {0} has won here. To keep that, tap Cancel, then “Create "
        "an account”.",
        user->pdata().studentsName);
}

std::string SceneHelper::whatIsLost() {
    const auto* user = userManagerScript();
    // The user's own deleted account comes first; only without that is a student's lapsed login
    // looked at.
    return user && isOwnAccountGone(*user) ? DeletionTexts::elsewhere() : whatStudentLeaves();
}

void SceneHelper::logout() {
    logInfo("SceneHelper.logout");
    auto* user = userManagerScript();
    if (!gameManagerScript() || !user) return;
    // A student who hands a school's device over leaves all that was won on it.
    const bool isHandOver = user->IsSchoolAccount() && user->HasCurrentPlayerId() && !user->IsRemotePlayer();
    std::string loss = whatIsLost();
    // Children who stop tap the same button, and may solve the sum.
    if (loss.empty() && user->IsSchoolAccount() && !user->IsRemotePlayer() && !isHandOver)
        loss = worded(
            "sign_out_school",
            "This device leaves the school’s account, and an adult has to sign in again to come back.");
    // Nobody is asked at a hand-over, or where no loss is known and the progress is confirmed as
    // saved. The saved progress is only checked once there turns out to be no text about a loss,
    // as the question has to be asked then anyway.
    if (isHandOver || (loss.empty() && user->verifySavedProgress())) return logoutUser();
    // Saved before the question, because a yes leads straight to `logoutUser`, which makes no save
    // of its own here.
    user->SaveAllPlayerData(false);
    const std::string question = worded("sign_out_question", "Are you sure you want to sign out?");
    ask("logout", loss.empty() ? question : loss + "\n" + question, &SceneHelper::userConfirmedLogout);
}

void SceneHelper::userConfirmedLogout() {
    logInfo("SceneHelper.userConfirmedLogout");
    logoutUser();
}

void SceneHelper::userDeclinedLogout() { logInfo("SceneHelper.userDeclinedLogout"); }

void SceneHelper::logoutUser() {
    logInfo("SceneHelper.logoutUser");
    auto* user = userManagerScript();
    if (!user) return;
    // In an account that isn't a family's, a player who isn't remote leaves alone and the account
    // stays signed in. A remote player, or an account with no player chosen, goes on to the
    // account's own logout below.
    if (user->HasCurrentPlayerId() && !user->IsFamilyAccount() && !user->IsRemotePlayer()) {
        logInfo("SceneHelper.logoutUser - calling SceneHelper.logoutPlayer");
        return logoutPlayer();
    }
    // A student's things may still come along into an account of their own.
    isOwnAccountGone(*user) ? user->services.leaveGoneAccount() : user->logout();
    // The main menu is opened only from a profile screen that can be seen; elsewhere the present
    // screen stays.
    const auto* profile = engine::world().findByTag("ProfileScreen");
    if (profile && profile->isActiveInTree()) user->goToMainMenu();
}

void SceneHelper::logoutPlayer() {
    logInfo("SceneHelper.logoutPlayer");
    auto* user = userManagerScript();
    if (!user || !user->HasCurrentPlayerId()) return;
    logInfo("SceneHelper.logoutPlayer - Logging out player");
    // The player's id goes before the refresh, so that the refresh no longer finds it. The wish to
    // ask who is playing is set before the menu opens.
    user->ResetCurrentPlayerId();
    user->RefreshUser();
    user->asksWhoIsPlaying = true;
    user->goToMainMenu();
}

std::optional<std::string> SceneHelper::timeSinceLastRemoteSave() const {
    const auto* user = userManagerScript();
    if (!user || !user->pdata().lastRemoteSaveTime) return std::nullopt;
    // A clock that has been set back since the save gives a negative difference, which `spanText`
    // can't take.
    return spanText(std::abs(long(engine::Time::date.secondsSince(*user->pdata().lastRemoteSaveTime))));
}

// Starting anew, and leaving for good

void SceneHelper::resetUser() {
    logInfo("SceneHelper.resetUser");
    auto* dialog =
        warnOfLoss("resetUser", "Reset user", "sign_out_ok", &SceneHelper::userConfirmedResetProfile);
    const auto* user = userManagerScript();
    if (!dialog || !user) return;
    // A guest goes by the word for one. Where even the name is empty, the text below does without
    // it.
    const std::string name =
        user->IsGuestPlayer() ? worded("groups_guest", "Guest") : user->pdata().studentsName;
    const std::string whatGoes =
        name.empty()
            ? worded("reset_all",
                     "This erases all stars, tokens, clothes, paintings, pictures and recordings.")
            : worded("reset_all_of",
                     "This erases {0}’s stars, tokens, clothes, paintings, pictures and recordings.", name);
    // Added only now, since `warnOfLoss` sets and translates the text and would have replaced it.
    // The dialog then reads: what is erased, the general warning, what else goes.
    dialog->questionText->text = whatGoes + "\n" + dialog->questionText->text;
    dialog->questionText->text += whatElseGoes(*user, user->hasTakenPlay(user->whoPlays().maker()));
}

void SceneHelper::userConfirmedResetProfile() {
    logInfo("SceneHelper.userConfirmedResetProfile");
    // The reset comes before the way out, which is taken even if there is no user to reset.
    if (auto* user = userManagerScript()) user->resetPlayerInUse();
    quitGameAndGoToGameSelection();
}

void SceneHelper::deleteUser() {
    logInfo("SceneHelper.deleteUser");
    warnOfDeletion("deleteUser", &SceneHelper::userConfirmedDelete);
}

void SceneHelper::deleteUserNow() {
    // The warning is the same as in `deleteUser`; only the step that follows a yes differs.
    warnOfDeletion("deleteUserNow", &SceneHelper::startDeletingUserAndLogout);
}

void SceneHelper::warnOfDeletion(const char* caller, Step confirmed) {
    auto* dialog = warnOfLoss(caller, "Delete account", "delete_user_confirmation", confirmed);
    const auto* user = userManagerScript();
    // Without a dialog there is nothing to add to, and `ask` has already dealt with that case.
    if (dialog && user) dialog->questionText->text += whatElseGoes(*user, user->hasTakenPlay());
}

void SceneHelper::userConfirmedDelete() {
    logInfo("SceneHelper.userConfirmedDelete");
    deleteUserViaEmail();
}

void SceneHelper::startDeletingUserAndLogout() {
    logInfo("SceneHelper.startDeletingUserAndLogout");
    auto* user = userManagerScript();
    if (!user) return;
    if (auto* notices = AdultNotices::find()) notices->settle("deleted");  // how it went the time before
    // Kept as a `Ref`, because the scene may change before the answer comes and take the waiting
    // screen with it. The callback below tests it for that reason.
    const engine::Ref waiting = &engine::Template::load("templates/accounts/Deleting.json")->make();
    // The callback doesn't capture this helper. It uses only free functions and the waiting
    // screen, so it still works when the helper is gone by the time the service answers.
    user->services.FIBDeleteUserAndData().then([waiting](auto deleting) {
        if (waiting) engine::world().destroy(*waiting);
        const FIBSaveResult& result = deleting.result();
        if (result.Success()) {
            // Only a success leads to the sign-in; the other outcomes leave the scene as it is.
            // The notice can follow right after, as `tell` keeps it over a change of scene.
            openSignIn();
            tell(DeletionTexts::done());
        } else if (result.ErrorText() == CloudErrors::unanswered) {
            // Silence isn't a refusal: the account may or may not be gone, so this outcome has a
            // text that claims neither.
            tell(DeletionTexts::unanswered());
        } else if (result.ErrorText() == CloudErrors::noConnection) {
            tell(offlineText());
        } else {
            tell(DeletionTexts::refused());
        }
    });
}

// Asking first

KelvaroNotificationManagerScript* SceneHelper::ask(const char* caller, const std::string& question,
                                                   Step confirmed) {
    const auto* game = gameManagerScript();
    if (!game) return nullptr;
    // `askFirst` uses the dialog's template without testing it, so it has to be tested here.
    if (!game->confirmationDialog) {
        engine::logError("SceneHelper.{0} - Missing NotificationManager", caller);
        return nullptr;
    }
    // Turns a method into a callback for the dialog. The dialog may outlast this helper, so the
    // callback holds a `Ref` and does nothing once the helper is gone.
    auto answer = [this](Step step) {
        return [self = engine::Ref(this), step] {
            if (self) (self.get()->*step)();
        };
    };
    // "Cancel" leads to `userDeclinedLogout` whatever the question was, which is harmless as that
    // only writes to the log.
    return &askFirst(question, answer(confirmed), answer(&SceneHelper::userDeclinedLogout));
}

KelvaroNotificationManagerScript* SceneHelper::warnOfLoss(const char* caller, const std::string& confirmText,
                                                          const std::string& confirmKey, Step confirmed) {
    // The English words here are what the label holds when the key is applied.
    auto* dialog = ask(
        caller, "We will not be able to recover your data afterwards and you will lose all your progress.",
        confirmed);
    if (!dialog) return nullptr;
    dialog->addQuestionTranslationKeyAndTranslate("delete_user_warning");
    dialog->changeConfirmColorToColor({1, 0, 0, 1});
    // The words come before their key, here and for "Cancel". The other way round, the plain text
    // would overwrite the translation.
    dialog->setConfirmButtonText(confirmText);
    dialog->addConfirmButtonTranslationKeyAndTranslate(confirmKey);
    dialog->setCancelButtonText("Cancel");
    dialog->addCancelButtonTranslationKeyAndTranslate("cancel_delete");
    // Given back so that callers can add to the question what else would be lost.
    return dialog;
}

}  // namespace Kelvaro
