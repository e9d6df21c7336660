#pragma once

#include <optional>
#include <string>
#include <vector>

#include "accounts/groups/MultipleAccountManagerScript.h"
#include "accounts/players/EditProfileScript.h"
#include "accounts/players/SwitchProfileWindowScript.h"
#include "accounts/windows/AccountTiles.h"

namespace Kelvaro {

/// The players of the selected group as tiles, and the choice of who is playing.
class MultiUsersManagerScript : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<MultipleAccountManagerScript> manager;
    engine::Ref<AccountTiles> tiles;
    engine::Ref<engine::Label> errorMsg;
    Part starsNote;         // says what the tiles count; an error takes its place
    Part addProfileObject;  // a family's last tile
    Part teacherButtons;    // add a student, turn on all logins
    engine::Ref<SwitchProfileWindowScript> confirmUserSelectionWindow;
    engine::Ref<EditProfileScript> editProfileScript;

    /// In the order and the colour of their tiles.
    std::vector<PlayerGroupMember> listedPlayers() const;
    /// Fetches them.
    void updateUsers();
    void updateUI();

    void selectProfile(const std::string& userID);
    void confirmUserSelect(bool asLockedStudent);
    /// Then nobody is playing.
    void deselectProfile(const std::string& userID);

    void addUser();
    void editProfile(const std::string& ID);

    void onCreate() override;
    void onEnable() override;
    void onDisable() override;

    FIELDS(manager, tiles, errorMsg, starsNote, addProfileObject, teacherButtons, confirmUserSelectionWindow,
           editProfileScript)
    OPERATIONS(updateUsers, confirmUserSelect, addUser)

private:
    void choose(bool asLockedStudent);
    std::optional<PlayerGroupMember> listedPlayer(const std::string& playerId) const;

    std::string newSelectedUserID;  // waits to be confirmed
};

}  // namespace Kelvaro
