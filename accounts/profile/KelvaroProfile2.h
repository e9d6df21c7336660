#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/gate/ParentalWindow.h"
#include "app/ui/KelvaroLoadingSpinner.h"

namespace Kelvaro {

/// The adult's screen, over the start screen. A child may look at it and say who is playing; whatever
/// leaves the app or changes the account waits behind the parental gate. It keeps nothing itself: each
/// refresh reads the records anew.
class KelvaroProfile2 : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Text = engine::Ref<engine::Label>;

    /// In the order of `tabBackgrounds`.
    enum Tab { noTab = -1, groupsTab, accountTab, toolsTab, debugTab };

    // The side bar.

    Text email;  // or the name of a school's student
    Part signInLabel, signInButton, signOutButton, switchToTeacherMode;
    Part accountTabButton, groupTabButton, toolsTabButton, debugTabButton;
    std::vector<Part> tabBackgrounds;

    // The pages, and the rows of the account's.

    Part normalContent, groupContent, toolsContent, debugWindow;
    Part unlockStudent;  // in their place while a student is locked to the device
    Part noLoginContent, resetPasswordButton, deleteAccount, resetAndRestore, emailPreference;
    Part contactKelvaro, privacy, terms, language, school;

    // What lies over it.

    engine::Ref<ParentalWindow> parentalWindow;
    Part kelvaroNotification, privacyButton;
    Text notificationText;
    engine::Ref<KelvaroLoadingSpinner> kelvaroLoadingSpinner;

    engine::Event<> onRefreshed;
    /// The groups' page is left: whatever is being edited there ends.
    engine::Event<> onCloseManagement;

    /// Where the app asks who is playing, only a parent gets by without an answer.
    void leave();
    void Close();
    void UpdateUserProfileUI();

    void switchTabToAccount() { showTab(accountTab); }
    void switchToTabGroups() { showTab(groupsTab); }
    void switchTabToTools() { showTab(toolsTab); }
    void switchTabToDebug();
    void hideAlltabs() { showTab(noTab); }
    void switchTabBackground(int nr);

    /// The school's passcode has been given: until the screen is left, it shows what is for teachers only.
    void letTeacherIn(bool isIn);
    bool isTeacherHere() const { return isTeacherHere_; }

    /// For small settings: the gate asks for the first of them, and again when the screen has been left.
    void asParent(std::function<void()> change);
    void changeParentReportEmails(bool emailsAllowed);
    void changeNewsAndUpdatesEmails(bool newsAllowed);
    void changeDoReMi(bool useDoReMi);
    void ResetPassword();
    void enableNotification();
    void changeSchool();

    // For each of these the gate asks every time.

    void login() { guard("Login"); }
    void createAccount();
    /// But a student who shares a school's device just leaves.
    void logout();
    void deleteUser() { guard("DeleteUser"); }
    void deleteUserNow() { guard("DeleteUserNow"); }
    void resetUser() { guard("ResetUser"); }
    void viewPrivacyPolicy() { guard("PrivacyPolicy"); }
    void viewTerms() { guard("Terms"); }
    void contactUs() { guard("ContactUs"); }
    void openTool(const std::string& scene);

    void showNotification(const std::string& text, const std::string& translationKey = {},
                          bool privacyLink = false);
    void showLoadingSpinner() { kelvaroLoadingSpinner->object().show(); }
    void hideLoadingSpinner() { kelvaroLoadingSpinner->object().hide(); }

    void onCreate() override;
    void onEnable() override;
    void onStart() override;
    void onDisable() override { hasParentAnswered_ = isTeacherHere_ = false; }

    FIELDS(email, signInLabel, signInButton, signOutButton, switchToTeacherMode, accountTabButton,
           groupTabButton, toolsTabButton, debugTabButton, tabBackgrounds, normalContent, groupContent,
           toolsContent, debugWindow, unlockStudent, noLoginContent, resetPasswordButton, deleteAccount,
           resetAndRestore, emailPreference, contactKelvaro, privacy, terms, language, school, parentalWindow,
           kelvaroNotification, privacyButton, notificationText, kelvaroLoadingSpinner, onRefreshed,
           onCloseManagement)
    OPERATIONS(leave, Close, UpdateUserProfileUI, switchTabToAccount, switchToTabGroups, switchTabToTools,
               switchTabToDebug, ResetPassword, enableNotification, login, createAccount, logout, deleteUser,
               deleteUserNow, resetUser, viewPrivacyPolicy, viewTerms, contactUs, changeSchool, openTool)

private:
    struct Viewer;

    void showSideBar(const Viewer& viewer);
    void updateEmail(const Viewer& viewer);
    void FixFamilyGroupIfNeeded();
    void showRows(const Viewer& viewer);
    void showTab(Tab tab);
    void guard(const std::string& screenToOpen);
    void sendResetMail();

    Tab tab_ = noTab;
    bool allowDebug = false;
    bool hasParentAnswered_ = false;
    bool isTeacherHere_ = false;
};

}  // namespace Kelvaro
