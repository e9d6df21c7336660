/*
 * Decides which of two pages is in view, groups or players, and who may change them. The selected
 * group, the editing flag and _canEdit are the shared state, and after a change showButtons brings
 * the buttons and the visible page in line with it. Actions that need an adult are passed as
 * callbacks through whenAllowedToEdit, whenPasscodeIsGiven or showPWWindow, which run them at once
 * or after the gate or the passcode. Disabling the page takes the permission back.
 */
#include "accounts/groups/MultipleAccountManagerScript.h"

#include <algorithm>

#include "accounts/groups/MultiGroupManagerScript.h"
#include "accounts/groups/MultiUserPasscodeScript.h"
#include "accounts/players/MultiUsersManagerScript.h"
#include "accounts/windows/Messages.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/outside/KelvaroLinksSO.h"
#include "engine/device/Device.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PersonName.h"

namespace Kelvaro {

REGISTER(MultipleAccountManagerScript);

namespace {

// Works for groups and for members alike, as both are kept by id with a name in the value.
template <class ById>
bool hasOtherNamed(const ById& all, const std::string& ownId, const std::string& name) {
    return std::any_of(all.begin(), all.end(), [&](const auto& one) {
        return one.first != ownId && isSameName(one.second.name, name);
    });
}

}  // namespace

void MultipleAccountManagerScript::onCreate() {
    kelvaroProfile2->onRefreshed.connect(*this, [this] { followAccount(); });
    kelvaroProfile2->onCloseManagement.connect(*this, [this] {
        isEditing = false;
        // Set anew from the profile screen rather than cleared, so a teacher needn't give the
        // passcode again.
        _canEdit = kelvaroProfile2->isTeacherHere();  // who looks at another tab is still there
        showButtons();
    });
}

/// Where the start screen asks who is playing, it is probably somebody of the group that played last.
void MultipleAccountManagerScript::onEnable() {
    // Comes first to set a known starting point; the last group, if there is one, then replaces
    // it.
    showGroups();
    if (!UserManagerScript::instance || !userManager().asksWhoIsPlaying) return;
    if (const PlayerGroup* last = userManager().groups.GetCurrentPlayerGroup(); last && IsGroupsEnabled()) {
        selectedGroupId = last->groupId;
        showProfiles();
    }
    // Told a moment later, when the page has had time to appear.
    if (!userManager().playerGone.empty()) callLater(&MultipleAccountManagerScript::tellWhoIsGone, 0.3f);
}

void MultipleAccountManagerScript::tellWhoIsGone() {
    tell(worded("players_gone", "{0} is no longer among the players. Who is playing?",
                std::exchange(userManager().playerGone, {})));
}

// The rules

bool MultipleAccountManagerScript::IsGroupsEnabled() const { return userManager().IsSchoolAccount(); }

// Family wins where both tests hold: such an account has groups but goes by the parental gate.
bool MultipleAccountManagerScript::IsPinCodeNeeded() const {
    return userManager().IsSchoolAccount() && !userManager().IsFamilyAccount();
}

// Changes go outside just for a school that needs a passcode and has a dashboard address. With an
// empty address it edits here.
bool MultipleAccountManagerScript::editsInApp() const {
    return !IsPinCodeNeeded() || KelvaroLinksSO::get().dashboardPage.empty();
}

/// A dashboard has a sign-in of its own, so the way there needs no passcode.
bool MultipleAccountManagerScript::IsEditAlwaysEnabled() const {
    const UserManagerScript& user = userManager();
    if (user.IsFamilyAccount()) return true;
    // A player who is both locked and remote is the exception: there even the way to the dashboard
    // isn't offered freely.
    return !editsInApp() && !(user.IsLockedPlayer() && user.IsRemotePlayer());
}

PlayerGroup* MultipleAccountManagerScript::selectedGroup() const {
    return userManager().groups.TryGetPlayerGroup(selectedGroupId);
}

bool MultipleAccountManagerScript::checkIfGroupNameExists(const std::string& ownId,
                                                          const std::string& newName) const {
    return hasOtherNamed(userManager().groups.playerGroups, ownId, newName);
}

// Names must differ within one group, so two groups may each have a Mia. Without a selected group
// nothing is compared.
bool MultipleAccountManagerScript::checkIfUserNameExists(const std::string& ownId,
                                                         const std::string& newName) const {
    return selectedGroup() && hasOtherNamed(selectedGroup()->members, ownId, newName);
}

// At 20 groups the answer is yes, at 19 there is room for one more.
bool MultipleAccountManagerScript::checkIfMaxGroupCountReached() const {
    return std::ssize(userManager().groups.playerGroups) >= maxGroups;
}

// Goes by the group's memberCount, while the family limit below counts the members that are
// stored.
bool MultipleAccountManagerScript::checkIfMaxUsersInGroupReached() const {
    return selectedGroup() && selectedGroup()->memberCount >= maxStudents;
}

bool MultipleAccountManagerScript::checkIfMaxUsersInFamilyGroupReached() const {
    return userManager().IsFamilyAccount() && selectedGroup() &&
           std::ssize(selectedGroup()->members) >= maxFamilyMembers;
}

// What is seen

/// A family whose group isn't known yet sees the groups, which are fetched and then lead on to it.
void MultipleAccountManagerScript::showGroups() {
    if (!UserManagerScript::instance) return;
    UserManagerScript& user = userManager();
    // A family's group is looked up each time, since it may have been fetched since the last call.
    // An empty id means that it isn't known or that the account is no family.
    selectedGroupId = user.IsFamilyAccount() ? user.groups.TryGetFamilyPlayerGroupId() : "";
    if (!selectedGroupId.empty()) return showProfiles();
    isEditing = false;
    profiles->object().hide();
    groups->object().show();
    showButtons();
}

void MultipleAccountManagerScript::showProfiles() {
    // Editing ends with each change of page, so the pencils don't carry over.
    isEditing = false;
    groups->object().hide();
    profiles->object().show();
    showButtons();
}

/// The kind of an account may become known while its page is open.
void MultipleAccountManagerScript::followAccount() {
    // A group that is already selected is kept, so a refresh doesn't throw a family off its page.
    if (userManager().IsFamilyAccount() && !selectedGroup()) return showGroups();
    showButtons();
}

std::string MultipleAccountManagerScript::playersTitle() const {
    if (!IsGroupsEnabled()) return worded("profile_player", "Who is playing");
    // The fallback is for an id whose group is gone. A group named Owls gives "Profiles - Owls" in
    // English.
    std::string name = selectedGroupId == Recent ? Recent : "[Missing]";
    if (selectedGroup()) name = selectedGroup()->name;
    return worded("profiles", "Profiles") + " - " + name;
}

void MultipleAccountManagerScript::showButtons() {
    const UserManagerScript& user = userManager();
    // The switches between teacher and learning belong to a signed-in school device on which
    // nobody is playing. There exactly one of the two is seen, depending on _canEdit.
    const bool isAtDesk = IsSwitchingModeEnabled() && user.IsUserSignedIn() && !user.HasCurrentPlayerId() &&
                          !user.IsRemotePlayer();
    switchToTeacher->setActive(isAtDesk && !_canEdit);
    switchToLearning->setActive(isAtDesk && _canEdit);
    backToGroups->setActive(IsGroupsEnabled());
    // Left out while an adult is at work, and where there are no players to choose from.
    question->setActive(user.asksWhoIsPlaying && user.groups.hasPlayers() && !_canEdit && !isEditing);
    groupsButton->setActive(canEdit() && !isEditing && IsGroupsEnabled());
    profilesButton->setActive(canEdit() && !isEditing && selectedGroup());
    ManageGroupsBack->setActive(isEditing);
    ManageProfilesBack->setActive(isEditing);
    // The hidden page is skipped, as it is brought up to date when it is shown.
    if (groups->isActiveAndEnabled()) groups->updateUI();
    if (profiles->isActiveAndEnabled()) profiles->updateUI();
}

// Who may edit

void MultipleAccountManagerScript::goToTeacherMode() {
    // Kept as a callback because it runs either at once or after the passcode, with the same
    // steps.
    const auto enter = [this] {
        _canEdit = true;
        kelvaroProfile2->letTeacherIn(true);
        kelvaroProfile2->switchToTabGroups();
        showButtons();
    };
    if (canEdit()) return enter();
    showPWWindow(enter);
}

void MultipleAccountManagerScript::goToStudentMode() {
    // Withdrawn before showGroups, which redraws the buttons and would otherwise still show those
    // of a teacher.
    _canEdit = false;
    kelvaroProfile2->letTeacherIn(false);
    kelvaroProfile2->switchToTabGroups();
    showGroups();
}

// The order matters: with a dashboard the edit is dropped and the website opened, whatever has
// been unlocked. Then comes the parental gate for accounts without a passcode, and last the
// passcode, which is asked for once until _canEdit is cleared.
void MultipleAccountManagerScript::whenAllowedToEdit(std::function<void()> edit) {
    if (!editsInApp()) return openWebsiteDashboard();
    if (!IsPinCodeNeeded()) return kelvaroProfile2->asParent(std::move(edit));
    if (_canEdit) return edit();
    showPWWindow([this, edit] {
        // Set before the edit runs, so that it and its follow-ups find the permission given.
        _canEdit = true;
        showButtons();
        edit();
    });
}

// Doesn't ask about the dashboard, unlike whenAllowedToEdit, and doesn't set _canEdit, so the
// passcode counts for this one purpose.
void MultipleAccountManagerScript::whenPasscodeIsGiven(std::function<void()> purpose) {
    if (_canEdit) return purpose();
    showPWWindow(std::move(purpose));
}

void MultipleAccountManagerScript::changeEditMode(bool enable) {
    const auto change = [this, enable] {
        isEditing = enable;
        showButtons();
    };
    // Beginning needs permission, ending doesn't: a way out must not depend on a passcode.
    if (enable) return whenAllowedToEdit(change);
    change();
}

// The one place that chooses between passcode and parental gate.
void MultipleAccountManagerScript::showPWWindow(std::function<void()> purpose) {
    if (IsPinCodeNeeded()) return pwWindow->ask(std::move(purpose));
    kelvaroProfile2->asParent(std::move(purpose));
}

void MultipleAccountManagerScript::showPWWindowForUserUnlock() {
    showPWWindow([this] { unlockUser(); });
}

// Goes further than the plain unlock: nobody is playing afterwards, and the start screen asks who
// is. Nothing changes before the passcode or the gate is passed.
void MultipleAccountManagerScript::showPWWindowForUserUnlockAndLogout() {
    showPWWindow([this] {
        SetActivePlayerId({});
        userManager().asksWhoIsPlaying = true;
        unlockUser();
    });
}

void MultipleAccountManagerScript::unlockUser() {
    userManager().SetLockedPlayer(false);
    kelvaroProfile2->letTeacherIn(true);
}

// The gate stands before the browser, because the link leads out of the app.
void MultipleAccountManagerScript::openWebsiteDashboard() {
    kelvaroProfile2->asParent([] { engine::device().openUrl(KelvaroLinksSO::get().dashboardPage); });
}

// Players

engine::Task<void> MultipleAccountManagerScript::SetActivePlayerId(const std::string& playerId) const {
    // An empty id goes the same way and leaves the device without a player.
    return userManager().SetCurrentPlayerId(playerId, /*copyPlayer=*/false);
}

void MultipleAccountManagerScript::reportUpdateTotalGroupsAndUsers(const std::string& change) const {
    using KAmplitude = KelvaroAnalytics::KAmplitude;
    const PlayerGroups& all = userManager().groups.playerGroups;
    int players = 0;
    // Adds up memberCount, so members that haven't been fetched are counted too: groups of 12 and
    // 8 report 20 players and 2 groups.
    for (const auto& [id, group] : all) players += group.memberCount;
    KAmplitude::setUserProperty("School.UsersTotal", players);
    KAmplitude::setUserProperty("School.GroupsTotal", int(all.size()));
    // The trailing space joins the parts, as in "School User Added".
    KAmplitude::logEvent((IsGroupsEnabled() ? "School User " : "Family User ") + change);
}

}  // namespace Kelvaro
