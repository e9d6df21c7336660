/*
 * Fills one player's tile and passes its button presses up to the MultiUsersManagerScript above it
 * in the scene. Call show first, because it stores the ID that the three operations send.
 */
#include "accounts/players/MultUserProfileScript.h"

#include "accounts/players/MultiUsersManagerScript.h"
#include "accounts/windows/Names.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(MultUserProfileScript);

void MultUserProfileScript::show(const PlayerGroupMember& member, bool withEditButton) {
    ID = member.playerId;
    userIcon->show(createTileInitials(member.name), member.GetIconColor());
    profileName->text = member.name;
    profileTotalStars->text = std::to_string(member.TotalStars());
    profileSelected->setActive(userManager().IsCurrentPlayerId(ID));
    editButton->setActive(withEditButton);
    // Reads the mark set two lines above, so the order matters.
    logOutButton->setActive(profileSelected->isActive() && !withEditButton);
}

void MultUserProfileScript::selectProfile() {
    object().getAbove<MultiUsersManagerScript>()->selectProfile(ID);
}

void MultUserProfileScript::logOutUser() {
    // Passes a copy, because deselectProfile ends in updateUI, which runs show on the tiles and
    // assigns their ID again.
    object().getAbove<MultiUsersManagerScript>()->deselectProfile(std::string(ID));
}

void MultUserProfileScript::editProfile() { object().getAbove<MultiUsersManagerScript>()->editProfile(ID); }

}  // namespace Kelvaro
