#pragma once

#include <memory>
#include <string>
#include <vector>

#include "courses/content/KelvaroCharacter.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"
#include "playerdata/records/PlayerFields.h"

namespace Kelvaro {

/// The same mascot, as the player's record counts them.
constexpr CharacterEnum savedAs(KelvaroCharacter mascot) {
    using enum CharacterEnum;
    constexpr CharacterEnum inRecord[]{Wobben, Pirla, Zorbek, Gondu, Wobben};
    return inRecord[int(mascot)];
}

/// Where a mascot wears one category of accessories.
struct OutfitSlot {
    engine::Ref<engine::SceneObject> place;    // with an `Image` or a `SpriteRenderer`
    std::string pictures;                      // their path, up to the item's number
    int itemCount = 0;                         // items count from 1; 0 is none
    engine::Ref<engine::SceneObject> covered;  // hidden meanwhile, as hair under a hat
    std::vector<int> openItems;                // those that leave it in sight

    FIELDS(place, pictures, itemCount, covered, openItems)
};

/// What a mascot wears. Every mascot has one, so it is seen as the player has dressed it wherever it appears.
class Outfit : public engine::Component {
public:
    CharacterEnum characterNr = CharacterEnum::Wobben;
    std::vector<OutfitSlot> slots;  // by `KelvaroItemCatagorie`
    std::shared_ptr<engine::AudioClip> dressupAudioClip;
    bool lockCostume = false;  // it stays as it is

    /// The item that the player in use has chosen for that mascot; 0 for none.
    static int chosen(CharacterEnum mascot, int catagoryNr);
    /// Saves the choice, and shows it on that mascot wherever it is in the scene.
    static void choose(CharacterEnum mascot, int catagoryNr, int itemNr);

    /// Only shows it. An item that doesn't exist is none.
    void changeAccessorie(int catagoryNr, int itemNr, bool playAudio);
    /// Shows what the player has chosen.
    void setupAccessories(bool playAudio);
    int shown(int catagoryNr) const;

    void onEnable() override { setupAccessories(false); }
    void onStart() override;

    FIELDS(characterNr, slots, dressupAudioClip, lockCostume)

private:
    void playSound();

    std::vector<int> shown_;
};

}  // namespace Kelvaro
