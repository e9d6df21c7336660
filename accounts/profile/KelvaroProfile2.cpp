#include "accounts/profile/KelvaroProfile2.h"

#include "accounts/language/KelvaroLanguageSelection.h"
#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/road/SceneHelper.h"
#include "app/startup/KelvaroManager.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(KelvaroProfile2);

/// Who is looking at the screen.
struct KelvaroProfile2::Viewer {
    const UserManagerScript& user = userManager();
    const bool isSignedIn = user.IsUserSignedIn();
    const bool isLocked = isSignedIn && user.IsLockedPlayer();
    const bool isLocalPlayer = user.IsSchoolAccount() && !isLocked && user.HasCurrentPlayerId();
    const bool isStudent = isSignedIn && (isLocalPlayer || isLocked || user.IsRemotePlayer());
    const bool isOfSkolon = user.IsCurrentUserSkolonUser();
    /// The account is this person's own to keep or to give up.
    const bool isOwner = isSignedIn && !isStudent && !isOfSkolon && !user.IsSchoolAccount();
    const bool hasGroups = isSignedIn && user.IsSchoolOrFamilyAccount() && !isStudent;
};

void KelvaroProfile2::onCreate() {
    if (!UserManagerScript::instance) return;
    userManager().onUserRefreshed.connect(*this, [this] { UpdateUserProfileUI(); });
    userManager().session.onChanged.connect(*this, [this](const FIBAuthState&) { UpdateUserProfileUI(); });
}

void KelvaroProfile2::onEnable() {
    tab_ = noTab;
    UpdateUserProfileUI();
    for (auto* chooser : engine::world().findAll<KelvaroLanguageSelection>())
        chooser->UpdateSelectedLanguage();
    language->setActive(KelvaroManager::IsMultiLanguageSupported);
}

void KelvaroProfile2::onStart() {
    if (!GameManagerScript::instance) return;
    userManager().SaveAllData(false);
    allowDebug = userManager().udata().userIsDebugger;
    UpdateUserProfileUI();
}

void KelvaroProfile2::Close() { onCloseManagement(); }

// What is seen

void KelvaroProfile2::UpdateUserProfileUI() {
    if (!GameManagerScript::instance || !isActiveAndEnabled()) return;
    const Viewer viewer;
    showSideBar(viewer);
    showRows(viewer);
    unlockStudent->setActive(viewer.isLocked);
    if (viewer.isLocked)
        hideAlltabs();
    else if (tab_ == noTab || (tab_ == groupsTab && !viewer.hasGroups))
        showTab(viewer.hasGroups ? groupsTab : accountTab);
    onRefreshed();
}

void KelvaroProfile2::showSideBar(const Viewer& viewer) {
    const UserManagerScript& user = viewer.user;
    updateEmail(viewer);
    signInLabel->setActive(!viewer.isSignedIn);
    signInButton->setActive(!viewer.isSignedIn);
    // Signing a locked student out would be a way around the passcode.
    signOutButton->setActive(viewer.isSignedIn && !viewer.isLocked);
    if (viewer.isStudent || !user.IsSchoolAccount()) switchToTeacherMode->hide();

    accountTabButton->setActive(!viewer.isLocked);
    groupTabButton->setActive(viewer.hasGroups);
    toolsTabButton->setActive(!viewer.isLocked);
    debugTabButton->setActive(allowDebug && !viewer.isLocked);
    FixFamilyGroupIfNeeded();
}

void KelvaroProfile2::updateEmail(const Viewer& viewer) {
    const UserManagerScript& user = viewer.user;
    const bool isChilds = viewer.isStudent || viewer.isOfSkolon;
    email->text = isChilds ? user.pdata().studentsName : user.udata().userEmail;
    email->object().setActive(viewer.isSignedIn);
}

void KelvaroProfile2::FixFamilyGroupIfNeeded() {
    auto& title = *groupTabButton->getBelow<engine::Label>(/*inactiveToo=*/true);
    if (userManager().IsFamilyAccount())
        KelvaroLocalizedText::write(title, "Family", "family");
    else
        KelvaroLocalizedText::write(title, "Groups", "profile_groups");
}

void KelvaroProfile2::showRows(const Viewer& viewer) {
    const bool isAdult = !viewer.isStudent && !viewer.isOfSkolon;
    noLoginContent->setActive(!viewer.isSignedIn);
    resetPasswordButton->setActive(viewer.isSignedIn && isAdult);
    for (const Part& row : {deleteAccount, resetAndRestore, emailPreference}) row->setActive(viewer.isOwner);
    contactKelvaro->setActive(viewer.isOwner || !viewer.isSignedIn);
    for (const Part& row : {privacy, terms}) row->setActive(isAdult);
}

void KelvaroProfile2::showTab(Tab tab) {
    if (std::exchange(tab_, tab) == groupsTab && tab != groupsTab) onCloseManagement();
    groupContent->setActive(tab == groupsTab);
    normalContent->setActive(tab == accountTab);
    toolsContent->setActive(tab == toolsTab);
    debugWindow->setActive(tab == debugTab);
    switchTabBackground(tab);
}

void KelvaroProfile2::switchTabToDebug() {
    if (!allowDebug) return;
    asParent([this] {
        showTab(debugTab);
        GameManagerScript::instance->object().send("ShowDebugOptions", true);
    });
}

void KelvaroProfile2::switchTabBackground(int nr) {
    for (int i = 0; i < std::ssize(tabBackgrounds); ++i) tabBackgrounds[i]->setActive(i == nr);
}

void KelvaroProfile2::showNotification(const std::string& text, const std::string& translationKey,
                                       bool privacyLink) {
    KelvaroLocalizedText::write(*notificationText, text, translationKey);
    privacyButton->setActive(privacyLink);
    kelvaroNotification->show();
}

// Behind the gate

void KelvaroProfile2::guard(const std::string& screenToOpen) {
    parentalWindow->setScreenToOpen(screenToOpen);
    parentalWindow->object().show();
}

void KelvaroProfile2::asParent(std::function<void()> change) {
    if (hasParentAnswered_) return change();
    ParentalWindow::askParent([self = engine::Ref(this), change] {
        if (!self) return;
        self->hasParentAnswered_ = true;
        change();
    });
}

void KelvaroProfile2::logout() {
    if (Viewer().isLocalPlayer && !userManager().IsRemotePlayer()) return get<SceneHelper>()->logout();
    guard("Logout");
}

void KelvaroProfile2::openTool(const std::string& scene) {
    ParentalWindow::askParent([scene] {
        GameManagerScript::instance->loadSpecificLevelThroughLoadingScene(
            scene, engine::ScreenOrientation::LandscapeLeft);
    });
}

// Settings

void KelvaroProfile2::changeParentReportEmails(bool emailsAllowed) {
    userManager().SaveUserData(
        [&](UData& account) { account.SetKelvaroNotificationAllow(emailsAllowed, {}); },
        {"sendKelvaroEmailAllowed"}, false);
}

void KelvaroProfile2::changeNewsAndUpdatesEmails(bool newsAllowed) {
    userManager().SaveUserData([&](UData& account) { account.SetKelvaroNotificationAllow({}, newsAllowed); },
                               {"sendKelvaroNewsAllowed"}, false);
}

void KelvaroProfile2::changeDoReMi(bool useDoReMi) {
    userManager().SaveUserData([&](UData& account) { account.SetUseDoReMi(useDoReMi); }, {"useDoReMi"},
                               false);
}

void KelvaroProfile2::ResetPassword() {
    asParent([this] { sendResetMail(); });
}

void KelvaroProfile2::sendResetMail() {
    if (kelvaroLoadingSpinner->object().isActive()) return;
    showLoadingSpinner();
    UserManagerScript& user = userManager();
    user.services.forgotPassword(user.udata().userEmail).then([self = engine::Ref(this)](auto sending) {
        if (!self) return;
        self->hideLoadingSpinner();
        if (sending.result().Success())
            self->showNotification("Verification email has been sent", "reset_password_popup");
        else
            self->showNotification("Something went wrong");
    });
}

void KelvaroProfile2::enableNotification() {
    asParent([this] {
        GameManagerScript& game = *GameManagerScript::instance;
        if (game.services.notifyTrackingStarted) return showNotification("Notification already enabled");
        // A desktop tells nothing of its permission, so there is no answer to wait for.
        showNotification("Notifications are not supported on this device");
        game.services.startFirebaseMessagingNotificationTracking();
    });
}

}  // namespace Kelvaro
