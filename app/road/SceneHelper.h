#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/Component.h"

namespace Kelvaro {

class GameManagerScript;
class KelvaroNotificationManagerScript;
class UserManagerScript;

/// What the buttons of most screens call: the ways out of a scene, and what a parent may ask for.
///
///     "SceneHelper": {}, "Button": { "onClick": "SceneHelper.goBackToCorrectMap" }
///
/// Where a manager is missing, whatever needs it is left undone.
class SceneHelper : public engine::Component {
public:
    bool hideGOForSchools = false;  // its object isn't shown to a school's account
    bool sceneChanged = false;      // `ChangeSceneTo` has been called
    bool userPressedALink = false;
    bool parentalGateAnsweredCorrectly = false;

    static GameManagerScript* gameManagerScript();
    static UserManagerScript* userManagerScript();

    // Leaving the scene.

    /// Saves the player first. Only the first call counts, however many fingers tap.
    void ChangeSceneTo(const std::string& nameOfScene);
    void goBackToCorrectMap();
    void replayLevel();
    /// After the last course comes the start screen.
    void goToNextCourse();
    // Each of these leads to the start screen.
    void quitGameAndGoToGameSelection();
    void quitPortraitGameAndGoToLandscapeMainMenu() { quitGameAndGoToGameSelection(); }
    void ChangeSceneToMapScene() { quitGameAndGoToGameSelection(); }
    void finishedOnboardingWithNoThanks();
    void removeMPManagerIfFound();

    // The account.

    void goToLoginScreen();
    void goFromLoginScreenBackToMainMenu();
    /// Asks first, unless the cloud has all that was played.
    void logout();
    /// For an adult, before a student's login that has ended is left; empty in all other cases.
    static std::string whatStudentLeaves();
    /// Before another student's login takes its place: the school may have deleted the first one.
    static std::string whatStudentLeavesTo(const std::string& playerId);
    /// As the first, also for an account that has been deleted on another device.
    static std::string whatIsLost();
    /// At a school only the pupil leaves; elsewhere the account does.
    void logoutUser();
    void logoutPlayer();
    void userConfirmedLogout();
    void userDeclinedLogout();
    /// Asks first.
    void resetUser();
    void userConfirmedResetProfile();
    /// Asks first.
    void deleteUser();
    void userConfirmedDelete();
    /// Asks first too, but then needs no mail.
    void deleteUserNow();
    void deleteUserViaEmail();
    /// Has the service delete the account at once. Where that fails, it says so and nothing changes.
    void startDeletingUserAndLogout();
    /// Such as "1 day, 5 minutes"; none where no save has reached the cloud.
    std::optional<std::string> timeSinceLastRemoteSave() const;

    // The gate that keeps children from what is for parents. It belongs to the start screen.

    void showParentalGate(bool openLink);
    void closeParentalGate();
    void parentalGateWasAnsweredCorrectly(const std::string& screenToOpen);
    void openContactUs() { askParentFor("ContactUs"); }
    void checkOutKelvaroMusicTapped() { askParentFor("CheckOutMusic"); }
    void CheckOutFablinkTapped() { askParentFor("CheckOutFablink"); }

    // Out of the app, at once. `Contact` and `KelvaroLinksSO` have the addresses; without one, terms and
    // privacy page are those that come with the app.

    void contactUs() { sendToUs({}); }
    void contactSchools();
    /// As `contactUs`, with what has been written already.
    static void sendToUs(const std::string& text);
    void viewTerms();
    void viewPrivacyPolicy();
    void checkOutFablink();
    void checkOutMusic();

    // Reports. The first three need a chosen course.

    void logGameAbandon(const std::string& gameName);
    void logWorldAbandon();
    void logCourseAbandon();
    void logSkillLevelAbandon();
    void LogCourseStart(const std::string& nameOfCourse);

    void onStart() override;

    FIELDS(hideGOForSchools)
    OPERATIONS(ChangeSceneTo, goBackToCorrectMap, replayLevel, goToNextCourse, quitGameAndGoToGameSelection,
               quitPortraitGameAndGoToLandscapeMainMenu, ChangeSceneToMapScene,
               finishedOnboardingWithNoThanks, removeMPManagerIfFound, goToLoginScreen,
               goFromLoginScreenBackToMainMenu, logout, logoutUser, logoutPlayer, resetUser, deleteUser,
               deleteUserViaEmail, startDeletingUserAndLogout, showParentalGate, closeParentalGate,
               parentalGateWasAnsweredCorrectly, openContactUs, checkOutKelvaroMusicTapped,
               CheckOutFablinkTapped, contactUs, contactSchools, viewTerms, viewPrivacyPolicy,
               checkOutFablink, checkOutMusic, logGameAbandon, logWorldAbandon, logCourseAbandon,
               logSkillLevelAbandon, LogCourseStart)

private:
    using Step = void (SceneHelper::*)();

    /// None, and a line in the log under the `caller`'s name, where there is no dialog to be had.
    KelvaroNotificationManagerScript* ask(const char* caller, const std::string& question, Step confirmed);
    KelvaroNotificationManagerScript* warnOfLoss(const char* caller, const std::string& confirmText,
                                                 const std::string& confirmKey, Step confirmed);
    void warnOfDeletion(const char* caller, Step confirmed);
    void askParentFor(const std::string& screenToOpen);
    static void writeTo(const std::string& address, const std::string& subject, const std::string& body = {});
};

}  // namespace Kelvaro
