/*
 * Runs the profile screen: its side bar, tabs, setting rows and the actions behind the parental
 * gate. UpdateUserProfileUI is the one place that redraws; it takes a new Viewer and derives from
 * it which parts are visible. It runs on enabling, on start, when a teacher is let in, and when
 * the user or the session changes. Sensitive actions pass through askParent, asParent or guard
 * before they take effect.
 */
#include "accounts/profile/KelvaroProfile2.h"

#include "accounts/language/KelvaroLanguageSelection.h"
#include "accounts/windows/Messages.h"
#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/road/SceneHelper.h"
#include "app/road/SceneManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/outside/PushMessages.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "shared/IOnboarding.h"

namespace Kelvaro {

REGISTER(KelvaroProfile2);

/// Who is looking at the screen.
struct KelvaroProfile2::Viewer {
    // The members are initialised in the order they are declared and later ones read earlier ones,
    // so a new one belongs below those it uses.
    const UserManagerScript& user = userManager();
    const bool isSignedIn = user.IsUserSignedIn() && !user.session.isLockedOut();
    /// Also before it is known who is signed in, and while an adult has to sign in again.
    const bool hasAccount = isSignedIn || !user.GetCurrentUserId().empty();
    const bool isLocked = hasAccount && user.IsLockedPlayer();
    // A locked player is not counted as local, but isStudent covers both.
    const bool isLocalPlayer = user.IsSchoolAccount() && !isLocked && user.HasCurrentPlayerId();
    const bool isStudent = hasAccount && (isLocalPlayer || isLocked || user.IsRemotePlayer());
    const bool isOfSkolon = user.IsCurrentUserSkolonUser();
    /// The account is this person's own to keep or to give up.
    const bool isOwner = isSignedIn && !isStudent && !isOfSkolon && !user.IsSchoolAccount();
    // A student sees no groups even on a school or family account. UpdateUserProfileUI makes an
    // exception for a local player while a teacher is here.
    const bool hasGroups = hasAccount && user.IsSchoolOrFamilyAccount() && !isStudent;
};

void KelvaroProfile2::onCreate() {
    if (!UserManagerScript::instance) return;
    userManager().onUserRefreshed.connect(*this, [this] { UpdateUserProfileUI(); });
    userManager().session.onChanged.connect(*this, [this](const FIBAuthState&) { UpdateUserProfileUI(); });
}

void KelvaroProfile2::onEnable() {
    // Forgets the last tab, so that the redraw below picks the starting one anew.
    tab_ = noTab;
    UpdateUserProfileUI();
    for (auto* chooser : engine::world().findAll<KelvaroLanguageSelection>())
        chooser->UpdateSelectedLanguage();
    language->setActive(KelvaroManager::IsMultiLanguageSupported);
}

void KelvaroProfile2::onStart() {
    if (!GameManagerScript::instance) return;
    userManager().SaveAllData(false);
    // The redraw that follows is needed because showSideBar reads allowDebug for the debug tab.
    allowDebug = userManager().udata().userIsDebugger;
    UpdateUserProfileUI();
}

void KelvaroProfile2::leave() {
    const auto& user = UserManagerScript::instance;
    // This may run only after a parent has answered, so both the screen and the user manager are
    // checked again. The flag is cleared here, which means that an unanswered gate leaves the
    // question open for the next try.
    const auto close = [self = engine::Ref(this)] {
        if (!self) return;
        if (user) user->asksWhoIsPlaying = false;
        self->object().hide();
        self->Close();
    };
    // The gate is needed only after a player was deselected and while there are players to choose
    // from. In other cases the screen closes at once.
    if (!user || !user->asksWhoIsPlaying || !user->groups.hasPlayers()) return close();
    askParent([close] {
        // Whoever it was taken to be plays; where that was nobody, a guest does.
        userManager().SetCurrentPlayerId(userManager().GetCurrentPlayerId(), /*copyPlayer=*/false);
        close();
    });
}

void KelvaroProfile2::Close() { onCloseManagement(); }

// What is seen

void KelvaroProfile2::UpdateUserProfileUI() {
    if (!GameManagerScript::instance || !isActiveAndEnabled()) return;
    const Viewer viewer;
    showSideBar(viewer);
    showRows(viewer);
    unlockStudent->setActive(viewer.isLocked);
    const bool hasGroups = viewer.hasGroups || (isTeacherHere_ && viewer.isLocalPlayer);
    groupTabButton->setActive(hasGroups);
    // A locked device shows no tab. Otherwise the open tab is kept, unless there is none yet or
    // the groups are no longer available: groupsTab without groups becomes accountTab.
    if (viewer.isLocked)
        hideAlltabs();
    else if (tab_ == noTab || (tab_ == groupsTab && !hasGroups))
        showTab(hasGroups ? groupsTab : accountTab);
    onRefreshed();
}

void KelvaroProfile2::showSideBar(const Viewer& viewer) {
    const UserManagerScript& user = viewer.user;
    updateEmail(viewer);
    signInLabel->setActive(!viewer.isSignedIn);
    signInButton->setActive(!viewer.isSignedIn);
    // Signing a locked student out would be a way around the passcode.
    signOutButton->setActive(viewer.hasAccount && !viewer.isLocked);
    // Without a sign-in the sign-out button can still be there, as when the session is locked out
    // but the user id is known. It then stands at 190 instead of 86.
    constexpr float lower = 86, upper = 190;
    signOutButton->get<engine::Box>()->position.y = viewer.isSignedIn ? lower : upper;
    // This only hides the switch and does not show it in the remaining case.
    if (viewer.isStudent || !viewer.isSignedIn || !user.IsSchoolAccount()) switchToTeacherMode->hide();

    accountTabButton->setActive(!viewer.isLocked);
    toolsTabButton->setActive(!viewer.isLocked);
    debugTabButton->setActive(allowDebug && !viewer.isLocked);
    FixFamilyGroupIfNeeded();
}

void KelvaroProfile2::updateEmail(const Viewer& viewer) {
    const UserManagerScript& user = viewer.user;
    // For these viewers the label holds the player's name instead of the mail address.
    const bool isChilds = viewer.isStudent || viewer.isOfSkolon;
    email->text = isChilds ? user.pdata().studentsName : user.udata().userEmail;
    email->object().setActive(viewer.isSignedIn);
}

void KelvaroProfile2::FixFamilyGroupIfNeeded() {
    // showSideBar runs before the group tab button is made visible, so the label has to be found
    // while inactive too. The result is dereferenced unchecked, so the button needs a label below
    // it.
    auto& title = *groupTabButton->getBelow<engine::Label>(/*inactiveToo=*/true);
    if (userManager().IsFamilyAccount())
        KelvaroLocalizedText::write(title, "Family", "family");
    else
        KelvaroLocalizedText::write(title, "Groups", "profile_groups");
}

void KelvaroProfile2::showRows(const Viewer& viewer) {
    // This is true without an account as well, so privacy and terms show to someone signed out.
    // The rows that need an account test isSignedIn besides.
    const bool isAdult = !viewer.isStudent && !viewer.isOfSkolon;
    noLoginContent->setActive(!viewer.hasAccount);
    resetPasswordButton->setActive(viewer.isSignedIn && isAdult);
    resetAndRestore->setActive(viewer.isOwner);
    // Whoever has allowed mails can forbid them.
    for (const Part& row : {emailPreference, deleteAccount})
        row->setActive(viewer.isOwner || (isTeacherHere_ && viewer.isSignedIn));
    contactKelvaro->setActive(viewer.isOwner || !viewer.isSignedIn);
    for (const Part& row : {privacy, terms}) row->setActive(isAdult);
    school->setActive(viewer.isSignedIn && isAdult && viewer.user.IsSchoolAccount());
}

void KelvaroProfile2::showTab(Tab tab) {
    // std::exchange stores the new tab and returns the old one. Going from groupsTab to accountTab
    // therefore signals the end of the management, while choosing groupsTab again does not.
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
    // The tab's number serves as the index, so tabBackgrounds must be in the order of the Tab
    // values.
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
    // Tells the window where to lead before it is shown.
    parentalWindow->setScreenToOpen(screenToOpen);
    parentalWindow->object().show();
}

void KelvaroProfile2::asParent(std::function<void()> change) {
    // One answer counts for every later asParent call on this screen, as nothing here resets the
    // flag. Callers that use askParent directly, such as leave and openTool, ask each time.
    if (hasParentAnswered_) return change();
    askParent([self = engine::Ref(this), change] {
        // The change is dropped when the screen is gone by the time of the answer, which is why
        // callers can capture this in it.
        if (!self) return;
        self->hasParentAnswered_ = true;
        change();
    });
}

void KelvaroProfile2::letTeacherIn(bool isIn) {
    // Opens the groups to a local player and adds the mail and delete rows, so the screen has to
    // be redrawn.
    isTeacherHere_ = isIn;
    UpdateUserProfileUI();
}

void KelvaroProfile2::createAccount() {
    askParent([self = engine::Ref(this)] {
        // The wish is noted even when this screen has gone; only the way to the login screen needs
        // it.
        IOnboarding::isNewAccountWished = true;
        if (self) self->get<SceneHelper>()->goToLoginScreen();
    });
}

void KelvaroProfile2::logout() {
    // A local player who is not remote signs out without the gate. Everyone else has to pass it.
    if (Viewer().isLocalPlayer && !userManager().IsRemotePlayer()) return get<SceneHelper>()->logout();
    guard("Logout");
}

void KelvaroProfile2::openTool(const std::string& scene) {
    // The scene name is captured by value, because the reference may be dead by the time a parent
    // answers.
    askParent([scene] {
        GameManagerScript::instance->loadSpecificLevelThroughLoadingScene(
            scene, engine::ScreenOrientation::LandscapeLeft);
    });
}

// Settings

void KelvaroProfile2::changeParentReportEmails(bool emailsAllowed) {
    // The edit is passed as a function together with the name of the field to save, and
    // changeDoReMi works the same way.
    userManager().SaveUserData(
        [&](UData& account) { account.SetKelvaroNotificationAllow(emailsAllowed, {}); },
        {"sendKelvaroEmailAllowed"}, false);
}

void KelvaroProfile2::changeNewsAndUpdatesEmails(bool newsAllowed) {
    userManager().services.allowNews(newsAllowed);
}

void KelvaroProfile2::changeDoReMi(bool useDoReMi) {
    userManager().SaveUserData([&](UData& account) { account.SetUseDoReMi(useDoReMi); }, {"useDoReMi"},
                               false);
}

void KelvaroProfile2::ResetPassword() {
    asParent([this] { sendResetMail(); });
}

void KelvaroProfile2::sendResetMail() {
    // The spinner doubles as the sign of a request under way, so a second press sends no second
    // mail.
    if (kelvaroLoadingSpinner->object().isActive()) return;
    showLoadingSpinner();
    UserManagerScript& user = userManager();
    user.services.forgotPassword(user.udata().userEmail).then([self = engine::Ref(this)](auto sending) {
        if (!self) return;
        self->hideLoadingSpinner();
        // There are three outcomes: the request failed, it succeeded with true and the mail was
        // sent, or it succeeded with false and letterKeptText explains.
        if (!sending.result().Success())
            self->showNotification("Something went wrong");
        else if (sending.result().Value())
            self->showNotification("Verification email has been sent", "reset_password_popup");
        else
            tell(letterKeptText());
    });
}

void KelvaroProfile2::changeSchool() {
    asParent([] {
        // Set before the scene is loaded, so that it is in place when the onboarding starts.
        UserManagerScript::onboardingForSchoolDetails = true;
        SceneManagement::SceneManager::LoadScene("Onboarding_Quorvan_Current");
    });
}

void KelvaroProfile2::enableNotification() {
    asParent([this] {
        OutsideServices& services = GameManagerScript::instance->services;
        // Tracking is started first, because the next line reads notifyTrackingStarted to choose
        // the message.
        services.startFirebaseMessagingNotificationTracking();
        const bool isOn = services.notifyTrackingStarted && engine::pushMessages().reachThisDevice;
        showNotification(isOn ? "Notification already enabled"
                              : "Notifications are not supported on this device");
    });
}

}  // namespace Kelvaro
