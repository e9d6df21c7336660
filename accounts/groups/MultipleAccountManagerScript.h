#pragma once

#include <functional>
#include <string>

#include "accounts/profile/KelvaroProfile2.h"
#include "accounts/windows/Waiting.h"
#include "courses/content/KelvaroColorSO.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

class MultiGroupManagerScript;
class MultiUserPasscodeScript;
class MultiUsersManagerScript;

/// The page of the adult's screen with an account's groups, or one group's players: which of the two is
/// seen, who may edit, and the limits. Anybody may say who is playing. A family edits behind the parental
/// gate, a school behind its passcode, or on its web dashboard if there is one.
class MultipleAccountManagerScript : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    static constexpr int maxGroups = 20, maxStudents = 50, maxFamilyMembers = 5;
    /// In place of a group's id: those who have played on this device.
    static constexpr const char* Recent = "Recent";

    engine::Ref<MultiGroupManagerScript> groups;
    engine::Ref<MultiUsersManagerScript> profiles;
    engine::Ref<engine::Label> profilesTitle;
    Part groupsButton, profilesButton;          // begin editing
    Part ManageGroupsBack, ManageProfilesBack;  // end it
    Part switchToLearning, switchToTeacher, backToGroups;
    Part question;  // asks a child aloud who is playing
    engine::Ref<MultiUserPasscodeScript> pwWindow;
    engine::Ref<Waiting> waiting;
    engine::Ref<KelvaroProfile2> kelvaroProfile2;
    engine::Ref<KelvaroColorLibrarySO> groupColors;

    std::string selectedGroupId;
    bool isEditing = false;  // the tiles have their pencils

    // The rules.
    bool IsGroupsEnabled() const;
    bool IsPinCodeNeeded() const;
    bool IsSwitchingModeEnabled() const { return IsPinCodeNeeded(); }
    bool IsEditAlwaysEnabled() const;
    bool canEdit() const { return _canEdit || IsEditAlwaysEnabled(); }
    /// Its groups and players are changed here, not on a dashboard.
    bool editsInApp() const;

    /// None for the recent players, and for one that is gone.
    PlayerGroup* selectedGroup() const;
    /// `ownId`: of the one that is being renamed, which may keep its name.
    bool checkIfGroupNameExists(const std::string& ownId, const std::string& newName) const;
    bool checkIfUserNameExists(const std::string& ownId, const std::string& newName) const;
    bool checkIfMaxGroupCountReached() const;
    bool checkIfMaxUsersInGroupReached() const;
    bool checkIfMaxUsersInFamilyGroupReached() const;

    // What is seen.
    void showGroups();
    void showProfiles();
    std::string playersTitle() const;

    // Who may edit.
    void goToTeacherMode();
    void goToStudentMode();
    /// Calls `edit` once it is known that an adult asks for it.
    void whenAllowedToEdit(std::function<void()> edit);
    /// The same for what isn't editing: at a school only the passcode counts, whatever has been opened by the
    /// gate.
    void whenPasscodeIsGiven(std::function<void()> purpose);
    void changeEditMode(bool enable);
    void showPWWindowForUserUnlock();
    void showPWWindowForUserUnlockAndLogout();
    void openWebsiteDashboard();

    /// Empty: nobody is playing.
    engine::Task<void> SetActivePlayerId(const std::string& playerId) const;
    /// `change`: "Added" or "Removed".
    void reportUpdateTotalGroupsAndUsers(const std::string& change) const;

    void onCreate() override;
    void onEnable() override;
    void onDisable() override { _canEdit = isEditing = false; }

    FIELDS(groups, profiles, profilesTitle, groupsButton, profilesButton, ManageGroupsBack,
           ManageProfilesBack, switchToLearning, switchToTeacher, backToGroups, question, pwWindow, waiting,
           kelvaroProfile2, groupColors)
    OPERATIONS(showGroups, goToTeacherMode, goToStudentMode, changeEditMode, showPWWindowForUserUnlock,
               showPWWindowForUserUnlockAndLogout)

private:
    void showPWWindow(std::function<void()> purpose);
    void unlockUser();
    void tellWhoIsGone();
    void followAccount();
    void showButtons();

    bool _canEdit = false;  // the passcode has been given
};

}  // namespace Kelvaro
