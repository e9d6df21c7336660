#pragma once

#include <string>

#include "accounts/groups/MultipleAccountManagerScript.h"
#include "accounts/players/RemoteAccessSection.h"
#include "accounts/windows/Monogram.h"
#include "engine/ui/forms/InputField.h"

namespace Kelvaro {

/// The window in which a player is made, renamed or deleted. It stays open until that has worked.
class EditProfileScript : public engine::Component {
public:
    engine::Ref<MultipleAccountManagerScript> manager;
    engine::Ref<engine::Label> title;
    engine::Ref<Monogram> profileInitials;
    engine::Ref<engine::InputField> profileTextInput;
    engine::Ref<engine::SceneObject> profileDeleteButton;
    engine::Ref<RemoteAccessSection> remoteAccess;
    engine::Event<> onChanged;

    void openNew();
    void open(const PlayerGroupMember& member);

    void updateInitials();
    /// The done button, also of a player who is renamed.
    void createUser();
    void confirmDeleateUser();

    FIELDS(manager, title, profileInitials, profileTextInput, profileDeleteButton, remoteAccess, onChanged)
    OPERATIONS(updateInitials, createUser, confirmDeleateUser)

private:
    void show(const PlayerGroupMember& member, bool isNew);
    // Each is empty where there is nothing against it.
    std::string CheckIfReachedMaxUsersInGroup() const;
    std::string objectionTo(const std::string& name) const;
    void takeNewName(const std::string& name);
    void saveNewUser(const std::string& name);
    void setSelectedUserName(const std::string& name);
    void deleteUser();
    void finish();

    /// A new one has their id from the start, so that a second try can't make a twin.
    PlayerGroupMember edited_;
    bool newProfile = false;
};

}  // namespace Kelvaro
