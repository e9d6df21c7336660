#pragma once

#include <memory>
#include <string>

#include "courses/content/KelvaroCharacter.h"
#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"
#include "engine/graphics/Picture.h"

namespace Kelvaro {

class KelvaroCourseSO;
class UserManagerScript;

enum class KelvaroItemCatagorie { Hats = 0, Ornaments = 1, Sunglasses = 2, Clothes = 3 };

/// Something that a child can own: bought with tokens, found in a gift, or a course's trophy.
class KelvaroStoreItemSO : public engine::ContentAsset {
public:
    int cost = 10;  // tokens
    std::shared_ptr<engine::Picture> sprite, backgroundSprite;
    int gameScreen = 0;                                  // the card of the start hub on which it is used
    std::shared_ptr<engine::Picture> characterSVGImage;  // of the mascot that it belongs to
    KelvaroCharacter kelvaroCharacter = KelvaroCharacter::Wobbin;
    KelvaroItemCatagorie itemCatagory = KelvaroItemCatagorie::Hats;
    int itemNr = 0;              // in its category, from 1
    bool itemIsAReward = false;  // never sold
    engine::Ref<KelvaroCourseSO> rewardCourse;

    /// What it is kept under in a player's record.
    const std::string& iD() const { return name(); }
    bool checkIfItemHasBeenBought(const UserManagerScript* userManagerScript) const;
    /// Gives it to the player in use and takes that many tokens.
    void saveItemToUser(UserManagerScript* userManagerScript, int storeItemCost) const;

    FIELDS(cost, sprite, backgroundSprite, gameScreen, characterSVGImage, kelvaroCharacter, itemCatagory,
           itemNr, itemIsAReward, rewardCourse)
};

}  // namespace Kelvaro
