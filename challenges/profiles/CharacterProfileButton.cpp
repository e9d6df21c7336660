/*
 * Fills a profile's button with its title, stars, face and tinted hair, which it gets through the
 * shared `JUserManager`. `show` remembers the profile's place in the saved list, and the stars are
 * looked up by that place at each refresh.
 */
#include "challenges/profiles/CharacterProfileButton.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CharacterProfileButton);

void CharacterProfileButton::show(const JUser& user, int userNr) {
    const JUserManager& manager = *JUserManager::Instance;
    playerNr = userNr;
    if (name) name->text = manager.titleOf(user);
    updateStarCount();
    const auto face = manager.faceOf(user);
    // Title and stars are set by now; without a face in the tables, image and hair stay as they
    // were.
    if (!face) return;
    get<Image>()->picture = face;
    hair->picture = manager.userProfileHairSprites.at(user.userProfileNr);
    // A profile that the map has made never had its hair chosen.
    const auto [red, green, blue, alpha] = user.hairColor;
    // New profiles are stored with an alpha of 255, which is capped to 1 here.
    if (alpha > 0) hair->color = {red, green, blue, std::min(alpha, 1.f)};
}

void CharacterProfileButton::updateStarCount() {
    const auto& manager = JUserManager::Instance;
    if (starCount && manager && playerNr < std::ssize(manager->savedUsers))
        starCount->text = std::to_string(manager->savedUsers[playerNr]->getUserStarCount());
}

/// Makes the `CharacterProfileButton` beside it show the selected profile.
class JSetProfileImage : public Component {
public:
    void onStart() override {
        const auto& manager = JUserManager::Instance;
        if (manager && manager->selectedUser)
            get<CharacterProfileButton>()->show(*manager->selectedUser, manager->selectedUserNr);
    }
};
REGISTER(JSetProfileImage);

}  // namespace Kelvaro
