#pragma once

#include <string>

#include "accounts/windows/Monogram.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

/// One player's tile.
class MultUserProfileScript : public engine::Component {
public:
    engine::Ref<Monogram> userIcon;
    engine::Ref<engine::Label> profileName, profileTotalStars;
    engine::Ref<engine::SceneObject> editButton;
    engine::Ref<engine::SceneObject> logOutButton;     // of the one who is playing
    engine::Ref<engine::SceneObject> profileSelected;  // marks the one who is playing

    void show(const PlayerGroupMember& member, bool withEditButton);
    void selectProfile();
    void editProfile();
    void logOutUser();

    FIELDS(userIcon, profileName, profileTotalStars, editButton, logOutButton, profileSelected)
    OPERATIONS(selectProfile, editProfile, logOutUser)

private:
    std::string ID;
};

}  // namespace Kelvaro
