/*
 * Lists the groups as tiles, first from what is stored and again once the fetch has ended.
 * updateGroups runs whenever the page is enabled, and updateUI can also be called by itself to
 * redraw without fetching. Taps on the tiles come back here by group id and go on to the manager
 * or to the edit window.
 */
#include "accounts/groups/MultiGroupManagerScript.h"

#include <algorithm>

#include "accounts/groups/MultiGroupProfileScript.h"
#include "accounts/windows/Messages.h"
#include "accounts/windows/Names.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(MultiGroupManagerScript);

void MultiGroupManagerScript::updateGroups() {
    if (!UserManagerScript::instance) return;
    groupErrorMsg->text.clear();
    tiles->beginFetch();
    updateUI();
    // The page may be gone when the fetch ends, hence the reference that is checked first. After a
    // failure the stored groups stay in view, with a message.
    userManager().groups.FetchPlayerGroups().then([this, self = engine::Ref(this)](auto fetching) {
        if (!self) return;
        tiles->endFetch();
        groupErrorMsg->text = fetching.result().Success() ? "" : notUpToDateText();
        updateUI();
        if (fetching.result().Success()) userManager().groups.fetchUnknownMembers();
        // A family's group may have become known just now, and showGroups then leads on to its
        // players. A page that has been left meanwhile must not pull the user back.
        if (isActiveAndEnabled() && userManager().IsFamilyAccount()) manager->showGroups();
    });
}

std::vector<PlayerGroup> MultiGroupManagerScript::listedGroups() {
    UserManagerScript& user = userManager();
    std::vector<PlayerGroup> listed;
    for (const auto& [id, group] : user.groups.playerGroups)
        if (!group.groupId.empty()) listed.push_back(group);
    // The recent players are put in front after the sorting, or their tile would end up among the
    // names.
    std::ranges::stable_sort(listed, comesBefore, &PlayerGroup::name);
    if (const int count = user.CurrentUserRecentPlayerFilesCount(); canShowRecent && count > 0) {
        constexpr const char* recent = MultipleAccountManagerScript::Recent;
        listed.insert(listed.begin(), {.groupId = recent, .name = recent, .memberCount = count});
    }
    return listed;
}

void MultiGroupManagerScript::updateUI() {
    const std::vector<PlayerGroup> listed = listedGroups();
    const auto& shown = tiles->resize(listed.size());
    for (std::size_t i = 0; i < listed.size(); ++i)
        shown[i]->get<MultiGroupProfileScript>()->show(
            listed[i], manager->isEditing && listed[i].groupId != MultipleAccountManagerScript::Recent);
    // With an empty list the button is there even for those who may not edit yet, as addGroup asks
    // for permission anyway.
    addGroupButton->setActive(manager->IsGroupsEnabled() && (manager->canEdit() || listed.empty()));
}

void MultiGroupManagerScript::selectGroup(const std::string& groupID) {
    // Must come before showProfiles, whose buttons depend on the selected group.
    manager->selectedGroupId = groupID;
    manager->showProfiles();
}

void MultiGroupManagerScript::addGroup() {
    manager->whenAllowedToEdit([this] { editProfileScript->openNew(); });
}

// Does nothing for an id that is no longer stored.
void MultiGroupManagerScript::editGroup(const std::string& ID) {
    if (const PlayerGroup* group = userManager().groups.TryGetPlayerGroup(ID))
        editProfileScript->open(*group);
}

}  // namespace Kelvaro
