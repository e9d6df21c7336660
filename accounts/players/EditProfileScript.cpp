/*
 * Runs the window that makes, renames or deletes a player of the selected group. Opening it fills
 * edited_ and newProfile, and the done button checks the typed name and then saves or renames
 * according to them. Each change goes to the cloud first; the local group, the player's own data
 * and the reports follow only when that has succeeded, and then the window hides and onChanged
 * fires. A refusal leaves the window open with the typed name still in it.
 */
#include "accounts/players/EditProfileScript.h"

#include "accounts/windows/Messages.h"
#include "accounts/windows/Names.h"
#include "app/road/DeletionTexts.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"
#include "shared/PersonName.h"

namespace Kelvaro {

REGISTER(EditProfileScript);

void EditProfileScript::openNew() {
    // The limit and the connection are checked before the window opens, so nobody types a name
    // that can't be saved anyway.
    if (const std::string limit = CheckIfReachedMaxUsersInGroup(); !limit.empty()) return tell(limit);
    if (!userManager().session.FIBIsConnected()) return tell(offlineText());
    PlayerGroupMember member = PlayerGroupStore::CreatePlayerGroupMember({});
    // The colour is worked out from the new player's id, so the member has to be created first.
    if (const PlayerGroup* group = manager->selectedGroup())
        member.iconColor = PlayerGroupStore::colorOf(*group, member.playerId);
    show(member, true);
    remoteAccess->setRemoteAccessNotSaved();
}

void EditProfileScript::open(const PlayerGroupMember& member) {
    show(member, false);
    remoteAccess->showLoginOf(member);
}

void EditProfileScript::show(const PlayerGroupMember& member, bool isNew) {
    // A copy, so the group's own entry stays as it is until the cloud has accepted the change. It
    // is set before updateInitials, which takes the colour from it.
    edited_ = member;
    newProfile = isNew;
    title->text =
        isNew ? worded("groups_new_player", "New player") : worded("groups_edit_player", "Edit player");
    profileTextInput->text = member.name;
    profileDeleteButton->setActive(!isNew);
    updateInitials();
    object().show();
    profileTextInput->select();
}

void EditProfileScript::updateInitials() {
    // The name is cleaned as it is when saved, so the initials match the name that will be stored.
    profileInitials->show(createTileInitials(cleanName(profileTextInput->text)), edited_.GetIconColor());
}

// Saving

void EditProfileScript::createUser() {
    const std::string name = cleanName(profileTextInput->text);
    if (const std::string objection = objectionTo(name); !objection.empty()) return tell(objection);
    // A new player has no earlier name to compare with, so this comes before the check for an
    // unchanged name, which closes the window without a request.
    if (newProfile) return takeNewName(name);
    if (name == edited_.name) return object().hide();
    setSelectedUserName(name);
}

std::string EditProfileScript::CheckIfReachedMaxUsersInGroup() const {
    if (manager->checkIfMaxUsersInFamilyGroupReached())
        return worded("groups_max_family", "Maximum family members of 5 reached");
    if (manager->checkIfMaxUsersInGroupReached())
        return worded("groups_max_users", "Maximum number of users in group reached");
    return {};
}

std::string EditProfileScript::objectionTo(const std::string& name) const {
    if (name.empty()) return worded("groups_user_name_empty", "User name cannot be empty");
    if (isTooLong(name)) return nameTooLongText();
    if (manager->checkIfUserNameExists(edited_.playerId, name))
        return worded("groups_user_name_exists", "User with same name already exists");
    // Renaming adds nobody, so in a full group the players can still be renamed. For a new one the
    // limit is checked again, as the group may have filled up since the window was opened.
    return newProfile ? CheckIfReachedMaxUsersInGroup() : "";
}

/// Who adds the first child after signing up may well mean the one who has played all along.
void EditProfileScript::takeNewName(const std::string& name) {
    // Only a family account with a selected group can have the unnamed child this looks for; for
    // others the name is saved at once.
    const PlayerGroup* family = userManager().IsFamilyAccount() ? manager->selectedGroup() : nullptr;
    std::optional<PlayerGroupMember> unnamed;
    if (family)
        for (const auto& [id, member] : family->members)
            if (member.name == unnamedChild) unnamed = member;
    if (!unnamed) return saveNewUser(name);
    const engine::Ref self(this);
    // For a yes: show turns the window to the existing member and clears newProfile, so createUser
    // takes the renaming path and the child keeps their id. The new name is put in after show,
    // which fills the field with the old one.
    const auto rename = [self, name, member = *unnamed] {
        if (!self) return;
        self->show(member, false);
        self->profileTextInput->text = name;
        self->createUser();
    };
    const auto add = [self, name] {
        if (self) self->saveNewUser(name);
    };
    askFirst(worded("groups_who_played", "“{0}” is the child who has played so far. Is that {1}?",
                    unnamedChild, name),
             rename, add)
        .offerYesAndNo();
}

void EditProfileScript::saveNewUser(const std::string& name) {
    edited_.name = name;
    const auto saving =
        userManager().groups.CreateFirebaseUserPlayerGroupMember(manager->selectedGroupId, edited_);
    manager->waiting->until(saving, [this](const FIBSaveResult& result) {
        if (!result.Success()) return showRefusal(result.ErrorText());
        UserManagerScript& user = userManager();
        if (PlayerGroup* group = manager->selectedGroup()) {
            // Counts the members apart from this one: a group of one gives 0 if that one is this
            // player, and 1 if not. It has to come before AddMember, which may change the count.
            const int others = group->memberCount - group->IsMember(edited_.playerId);
            group->AddMember(edited_);
            // The first child of a family is the one who plays next; a later one doesn't take over
            // from whoever is playing.
            if (user.IsFamilyAccount() && others == 0) user.goOnAsNext(edited_.playerId);
        }
        manager->reportUpdateTotalGroupsAndUsers("Added");
        finish();
    });
}

void EditProfileScript::setSelectedUserName(const std::string& name) {
    UserManagerScript& user = userManager();
    const auto renaming = user.groups.UpdateFirebaseUserPlayerGroupMember(manager->selectedGroupId,
                                                                          edited_.playerId, {{"name", name}});
    manager->waiting->until(renaming, [this, &user, name](const FIBSaveResult& result) {
        if (!result.Success()) return showRefusal(result.ErrorText());
        if (auto* member = user.groups.GetMemberInAnyPlayerGroups(edited_.playerId)) member->name = name;
        // The current player's name is also kept in their own data, so it is changed there too,
        // and the user refreshed, or the old name would stay in use.
        if (user.IsCurrentPlayerId(edited_.playerId)) {
            user.SavePlayerData([&](PData& player) { player.SetStudentsName(name); }, {"studentsName"},
                                false);
            user.RefreshUser();
        }
        finish();
    });
}

// Deleting

void EditProfileScript::confirmDeleateUser() {
    // Refused before the question is asked, because deleting also forgets the player's data here
    // while they are still the one playing.
    if (userManager().IsCurrentPlayerId(edited_.playerId))
        return tell(worded("groups_delete_current", "Unable to delete currently selected user"));
    askBeforeDeleting(
        worded("groups_delete_user_question", "Are you sure you want to delete {0}?", edited_.name) + "\n" +
            worded("groups_delete_user_stars",
                   "{0}’s stars, tokens, clothes, paintings, pictures and recordings go, too. Adding the "
                   "name again doesn’t bring them back.",
                   edited_.name) +
            (userManager().hasTakenPlay(edited_.playerId) ? "\n" + DeletionTexts::earlierPlayToo() : ""),
        [self = engine::Ref(this)] {
            if (self) self->deleteUser();
        });
}

void EditProfileScript::deleteUser() {
    const auto deleting =
        userManager().groups.DeleteFirebaseUserPlayerGroupMember(manager->selectedGroupId, edited_.playerId);
    manager->waiting->until(deleting, [this](const FIBSaveResult& result) {
        // Asked before the general failure, which would otherwise catch this case too and not
        // mention the connection.
        if (result.ErrorText() == CloudErrors::noConnection)
            return tell(worded("groups_delete_offline",
                               "Unable to delete the user, connect to the internet, and try again!"));
        if (!result.Success()) return tell(worded("groups_delete_failed", "Unable to delete user"));
        // The local entry and data go only after the cloud has deleted the player, so a failed
        // request leaves everything in place for another try.
        if (PlayerGroup* group = manager->selectedGroup()) group->RemoveMember(edited_.playerId);
        userManager().forgetPlayer(edited_.playerId);
        manager->reportUpdateTotalGroupsAndUsers("Removed");
        finish();
    });
}

void EditProfileScript::finish() {
    // Hidden before the event, so that whoever listens finds the window already closed.
    object().hide();
    onChanged();
}

}  // namespace Kelvaro
