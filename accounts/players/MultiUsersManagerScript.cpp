/*
 * Lists the players of the selected group as tiles and handles the choice of who plays.
 * updateUsers draws what is already known, fetches the members and draws again, while updateUI
 * alone redraws without fetching. A choice runs from selectProfile through confirmUserSelect to
 * choose, with newSelectedUserID holding the player in between. While the manager is editing, the
 * same tap opens the editor instead.
 */
#include "accounts/players/MultiUsersManagerScript.h"

#include <algorithm>

#include "accounts/players/MultUserProfileScript.h"
#include "accounts/windows/Messages.h"
#include "accounts/windows/Names.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(MultiUsersManagerScript);

void MultiUsersManagerScript::onCreate() {
    if (!UserManagerScript::instance) return;
    userManager().groups.onMembersChanged.connect(*this, [this] {
        if (!isActiveAndEnabled()) return;
        // Recent is a list without a selected group, so a missing group alone does not mean that
        // it has gone. Any other id without a group leads back to the groups.
        const bool isGone =
            !manager->selectedGroup() && manager->selectedGroupId != MultipleAccountManagerScript::Recent;
        isGone ? manager->showGroups() : updateUI();
    });
    userManager().groups.onStarsChanged.connect(*this, [this] {
        if (isActiveAndEnabled()) updateUI();
    });
}

void MultiUsersManagerScript::onEnable() {
    if (!UserManagerScript::instance) return;
    tiles->scrollToStart();
    updateUsers();
}

void MultiUsersManagerScript::onDisable() {
    // Replaces the group id that updateUsers passed to showGroup with an empty one.
    if (UserManagerScript::instance) userManager().showGroup({});
}

// The list

void MultiUsersManagerScript::updateUsers() {
    // Cleared before updateUI, which shows the stars note only while there is no error text.
    errorMsg->text.clear();
    updateUI();
    // The recent players have no group to fetch, so the drawing above is all they need.
    if (!manager->selectedGroup()) return;
    tiles->beginFetch();
    userManager().showGroup(manager->selectedGroupId);
    const auto fetching = userManager().groups.FetchPlayerGroupMembers(manager->selectedGroupId);
    // The component may be gone when the answer comes, hence the check of self. The error text is
    // set before updateUI so that the stars note gives way to it. After a failure the players
    // already known stay listed.
    fetching.then([this, self = engine::Ref(this)](auto fetched) {
        if (!self) return;
        tiles->endFetch();
        errorMsg->text = fetched.result().Success() ? "" : notUpToDateText();
        updateUI();
    });
}

// Builds a new list of copies on each call. In a real group the colour is replaced by the one the
// group gives the player, while recent players keep the colour they come with.
std::vector<PlayerGroupMember> MultiUsersManagerScript::listedPlayers() const {
    std::vector<PlayerGroupMember> listed;
    if (const PlayerGroup* group = manager->selectedGroup()) {
        for (const auto& [id, member] : group->members)
            listed.emplace_back(member).iconColor = PlayerGroupStore::colorOf(*group, id);
    } else if (manager->selectedGroupId == MultipleAccountManagerScript::Recent) {
        const PlayerGroup recent = userManager().groups.FindRecentUsersPlayerGroup();
        for (const auto& [id, member] : recent.members) listed.push_back(member);
    }
    // A family sees its players in order of creation, others see them by name. The sort is stable,
    // so players with equal keys keep the order of the members.
    if (userManager().IsFamilyAccount())
        std::ranges::stable_sort(listed, std::less(), &PlayerGroupMember::creationDate);
    else
        std::ranges::stable_sort(listed, comesBefore, &PlayerGroupMember::name);
    return listed;
}

// Searches only what is listed now, so an id that has left the group gives nullopt. The callers
// use this to drop taps on players who are gone.
std::optional<PlayerGroupMember> MultiUsersManagerScript::listedPlayer(const std::string& playerId) const {
    for (const PlayerGroupMember& member : listedPlayers())
        if (member.playerId == playerId) return member;
    return std::nullopt;
}

void MultiUsersManagerScript::updateUI() {
    const std::vector<PlayerGroupMember> listed = listedPlayers();
    // There is one tile per player, and tile i shows player i of the sorted list.
    const auto& shown = tiles->resize(listed.size());
    for (std::size_t i = 0; i < listed.size(); ++i)
        shown[i]->get<MultUserProfileScript>()->show(listed[i], manager->isEditing);
    manager->profilesTitle->text = manager->playersTitle();
    starsNote->setActive(!listed.empty() && errorMsg->text.empty());
    const bool isFamily = userManager().IsFamilyAccount();
    addProfileObject->setActive(isFamily && !manager->checkIfMaxUsersInFamilyGroupReached());
    teacherButtons->setActive(!isFamily && manager->canEdit() && manager->selectedGroup());
}

// Who is playing

void MultiUsersManagerScript::selectProfile(const std::string& userID) {
    if (manager->isEditing) return editProfile(userID);
    const auto player = listedPlayer(userID);
    if (!player) return;
    newSelectedUserID = userID;
    // A family's choice takes effect without a question. Elsewhere the window asks first, and a
    // tap on the one already playing does nothing.
    if (userManager().IsFamilyAccount()) return confirmUserSelect(false);
    if (!userManager().IsCurrentPlayerId(userID)) confirmUserSelectionWindow->open(*player);
}

/// Locking a device asks as unlocking it does, or any child could take it out of the lesson.
void MultiUsersManagerScript::confirmUserSelect(bool asLockedStudent) {
    confirmUserSelectionWindow->object().hide();
    if (!asLockedStudent) return choose(false);
    manager->whenPasscodeIsGiven([this] { choose(true); });
}

void MultiUsersManagerScript::choose(bool asLockedStudent) {
    if (!listedPlayer(newSelectedUserID)) return updateUI();  // deleted elsewhere while the question was open
    UserManagerScript& user = userManager();
    // Read before SetActivePlayerId, so that it tells who was playing before this choice.
    const bool isPlaying = user.IsCurrentPlayerId(newSelectedUserID);
    const auto choosing = manager->SetActivePlayerId(newSelectedUserID);
    if (isPlaying) return user.call_ShowStartScene();
    if (asLockedStudent) user.SetLockedPlayer(true);
    manager->waiting->until(choosing, [] {});
}

// Ignores an id that is not playing. Setting asksWhoIsPlaying makes KelvaroProfile2::leave ask a
// parent before it closes, as long as the groups have players.
void MultiUsersManagerScript::deselectProfile(const std::string& userID) {
    if (!userManager().IsCurrentPlayerId(userID)) return;
    manager->SetActivePlayerId({});
    userManager().asksWhoIsPlaying = true;
    updateUI();
}

// Editing

void MultiUsersManagerScript::addUser() {
    manager->whenAllowedToEdit([this] { editProfileScript->openNew(); });
}

void MultiUsersManagerScript::editProfile(const std::string& ID) {
    if (const auto player = listedPlayer(ID)) editProfileScript->open(*player);
}

}  // namespace Kelvaro
