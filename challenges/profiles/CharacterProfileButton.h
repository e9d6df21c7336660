#pragma once

#include "challenges/profiles/JUserManager.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A child's face, as the image of its object: in the list, as the profile picture, or to choose from.
class CharacterProfileButton : public engine::Component {
public:
    JUserManager::Sprites profileImages;  // the face in each skin
    engine::Ref<engine::Image> hair;
    engine::Ref<engine::Label> name, starCount;  // or none
    int playerNr = 0;                            // among the saved profiles

    void show(const JUser& user, int userNr);
    void updateStarCount();

    void onStart() override { updateStarCount(); }

    FIELDS(profileImages, hair, name, starCount, playerNr)
};

}  // namespace Kelvaro
