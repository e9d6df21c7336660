#pragma once

#include <string>
#include <vector>

#include "accounts/groups/EditGroupScript.h"
#include "accounts/groups/MultipleAccountManagerScript.h"
#include "accounts/windows/AccountTiles.h"

namespace Kelvaro {

/// A school's groups as tiles. What the device knows is seen at once, and the service's word when it comes.
class MultiGroupManagerScript : public engine::Component {
public:
    /// For developers: a first tile with those who have played on this device.
    static inline bool canShowRecent = false;

    engine::Ref<MultipleAccountManagerScript> manager;
    engine::Ref<AccountTiles> tiles;
    engine::Ref<engine::Label> groupErrorMsg;
    engine::Ref<engine::SceneObject> addGroupButton;
    engine::Ref<EditGroupScript> editProfileScript;

    /// Fetches them.
    void updateGroups();
    void updateUI();

    void selectGroup(const std::string& groupID);
    void addGroup();
    void editGroup(const std::string& ID);

    void onEnable() override { updateGroups(); }

    FIELDS(manager, tiles, groupErrorMsg, addGroupButton, editProfileScript)
    OPERATIONS(updateGroups, addGroup)

private:
    static std::vector<PlayerGroup> listedGroups();
};

}  // namespace Kelvaro
