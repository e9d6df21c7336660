/*
 * Makes, renames and deletes a group through one window that works on a copy, edited_. Both ways
 * in meet in show, which fills the window, and createGroup later checks the typed name and picks
 * between saving a new group and renaming. The cloud's answers come back in callbacks, and each
 * change that works ends in finish, which closes the window and tells the listeners. A new group
 * is stored locally before the cloud answers, while a rename or a deletion waits for it.
 */
#include "accounts/groups/EditGroupScript.h"

#include "accounts/windows/Messages.h"
#include "accounts/windows/Names.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"
#include "shared/PersonName.h"

namespace Kelvaro {

REGISTER(EditGroupScript);

namespace {

PlayerGroupCloud& groupService() { return userManager().groups; }

}  // namespace

void EditGroupScript::openNew() {
    PlayerGroup group = groupService().CreatePlayerGroup({});
    const auto& colors = manager->groupColors->kelvaroColorSOs;
    // The number of stored groups picks the colour, round and round: with 7 groups and 5 colours
    // it is number 2, counted from 0. The palette must not be empty, as the remainder is taken by
    // its size.
    group.SetIconColor(colors[groupService().playerGroups.size() % colors.size()]->color);
    show(group, true);
}

void EditGroupScript::open(const PlayerGroup& group) { show(group, false); }

void EditGroupScript::show(const PlayerGroup& group, bool isNew) {
    // The copy and the text field must be filled before updateInitials, which reads both.
    edited_ = group;
    newGroup = isNew;
    title->text = isNew ? worded("groups_new_group", "New group") : worded("groups_edit_group", "Edit group");
    groupTextInput->text = group.name;
    groupDeleteButton->setActive(!isNew);
    updateInitials();
    object().show();
    groupTextInput->select();
}

void EditGroupScript::updateInitials() {
    profileColor->show(createGroupInitials(cleanName(groupTextInput->text)), edited_.GetIconColor());
}

// An unchanged name passes the objections, since a group isn't compared with itself, and then just
// closes the window without a request.
void EditGroupScript::createGroup() {
    const std::string name = cleanName(groupTextInput->text);
    if (const std::string objection = objectionTo(name); !objection.empty()) return tell(objection);
    if (newGroup) return saveNewGroup(name);
    if (name == edited_.name) return object().hide();
    setselectedGroupName(name);
}

std::string EditGroupScript::objectionTo(const std::string& name) const {
    if (name.empty()) return worded("groups_group_name_empty", "Group name cannot be empty");
    if (isTooLong(name)) return nameTooLongText();
    // The group's own id is left out, so a rename from "owls" to "Owls" isn't stopped by the group
    // itself.
    if (manager->checkIfGroupNameExists(edited_.groupId, name))
        return worded("groups_group_name_exists", "Group with same name already exists");
    // Counts for new groups alone: with 20 stored groups one can still be renamed, but no other is
    // added.
    if (newGroup && manager->checkIfMaxGroupCountReached())
        return worded("groups_max_groups", "Maximum number of groups reached");
    return {};
}

void EditGroupScript::saveNewGroup(const std::string& name) {
    edited_.name = name;
    // Stored before the save, so it is already in the list if there is no connection. A refusal
    // for another reason takes it out again below and saves the groups without it.
    groupService().playerGroups[edited_.groupId] = edited_;
    manager->waiting->until(groupService().SavePlayerGroup(edited_), [this](const FIBSaveResult& result) {
        // Without a connection it gets there later.
        if (result.Success() || result.ErrorText() == CloudErrors::noConnection) return finish();
        groupService().DeletePlayerGroup(edited_.groupId);
        groupService().SaveAllPlayerGroups();
        showRefusal(result.ErrorText());
    });
}

// Sends the name alone and leaves the local group as it is until that has worked. Here a missing
// connection counts as a refusal too, and the window stays open with the typed name.
void EditGroupScript::setselectedGroupName(const std::string& name) {
    const auto renaming = groupService().UpdateFirebaseUserPlayerGroup(edited_.groupId, {{"name", name}});
    manager->waiting->until(renaming, [this, name](const FIBSaveResult& result) {
        if (!result.Success()) return showRefusal(result.ErrorText());
        // Looked up anew, because the group may have gone during the wait.
        if (PlayerGroup* group = groupService().TryGetPlayerGroup(edited_.groupId)) group->name = name;
        finish();
    });
}

void EditGroupScript::deleteGroup() {
    askBeforeDeleting(worded("groups_delete_group_question",
                             "Delete {0}, with all its students and their progress?", edited_.name),
                      [self = engine::Ref(this)] {
                          // The answer may come when this window no longer exists.
                          if (self) self->removeGroup();
                      });
}

void EditGroupScript::removeGroup() {
    const auto deleting = groupService().DeleteFirebaseUserPlayerGroup(edited_.groupId);
    manager->waiting->until(deleting, [this](const FIBSaveResult& result) {
        if (!result.Success()) return showRefusal(result.ErrorText());
        groupService().DeletePlayerGroup(edited_.groupId);
        finish();
    });
}

// Hides first, so that listeners who rebuild their lists find the window closed.
void EditGroupScript::finish() {
    object().hide();
    onChanged();
}

}  // namespace Kelvaro
