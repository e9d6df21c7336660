/*
 * Dresses mascots from the choices in the player's record and writes new choices back. choose()
 * saves first and then updates the matching outfits in the scene, while enabling an outfit or
 * refreshing the user reads the record again through setupAccessories(). Both ways end in
 * changeAccessorie(), which alone sets pictures and visibility and notes the result in shown_.
 * Without a user manager nothing is saved or read, but choose() still changes what is seen.
 */
#include "courses/outfit/Outfit.h"

#include <fmt/format.h>

#include "engine/audio/AudioSource.h"
#include "engine/core/Contains.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Outfit);

namespace {

// Pairs a record's list with the key under which it is saved, so that choose() changes and saves
// the same one.
struct ChoiceList {
    std::vector<int> PlayerFields::*field;
    const char* key;
};

ChoiceList choicesOf(CharacterEnum mascot) {
    switch (mascot) {
        case CharacterEnum::Zorbek:
            return {&PlayerFields::customizeZorbek, "customizeZorbek"};
        case CharacterEnum::Pirla:
            return {&PlayerFields::customizePirla, "customizePirla"};
        case CharacterEnum::Gondu:
            return {&PlayerFields::customizeGondu, "customizeGondu"};
        default:
            return {&PlayerFields::customizeWobbin, "customizeWobbin"};
    }
}

}  // namespace

int Outfit::chosen(CharacterEnum mascot, int catagoryNr) {
    if (!UserManagerScript::instance) return 0;
    const auto& choices = userManager().pdata().*choicesOf(mascot).field;
    // A record's list may be shorter than the number of categories, as it grows only when
    // something is chosen; a category beyond its end counts as 0, none.
    return catagoryNr >= 0 && catagoryNr < std::ssize(choices) ? choices[catagoryNr] : 0;
}

void Outfit::choose(CharacterEnum mascot, int catagoryNr, int itemNr) {
    if (UserManagerScript::instance) {
        const ChoiceList list = choicesOf(mascot);
        const auto note = [&](PData& player) {
            auto& choices = player.*list.field;
            // Categories skipped over are filled with 0, none: {3} with item 5 for category 2
            // becomes {3, 0, 5}.
            if (std::ssize(choices) <= catagoryNr) choices.resize(catagoryNr + 1);
            choices[catagoryNr] = itemNr;
        };
        userManager().SaveCharactersCustomization(note, {list.key}, /*refresh=*/false);
    }
    bool isFirst = true;  // one sound, however many of them there are
    for (auto* outfit : world().findAll<Outfit>())
        if (outfit->characterNr == mascot)
            outfit->changeAccessorie(catagoryNr, itemNr, std::exchange(isFirst, false));
}

void Outfit::onStart() {
    if (!UserManagerScript::instance) return;
    userManager().onUserRefreshed.connect(*this, [this] { setupAccessories(false); });
}

void Outfit::setupAccessories(bool playAudio) {
    if (!UserManagerScript::instance || lockCostume) return;
    // The items are changed silently and the sound comes once at the end, instead of once per
    // category.
    for (int catagoryNr = 0; catagoryNr < std::ssize(slots); ++catagoryNr)
        changeAccessorie(catagoryNr, chosen(characterNr, catagoryNr), false);
    if (playAudio) playSound();
}

void Outfit::changeAccessorie(int catagoryNr, int itemNr, bool playAudio) {
    if (lockCostume || catagoryNr < 0 || catagoryNr >= std::ssize(slots)) return;
    const OutfitSlot& slot = slots[catagoryNr];
    // With an itemCount of 4, item 4 is worn, while 0 and 5 both count as none.
    const bool isWorn = itemNr > 0 && itemNr <= slot.itemCount;
    shown_.resize(slots.size());
    shown_[catagoryNr] = isWorn ? itemNr : 0;

    // The number is appended straight to the path: "hats/" and 3 would give "hats/3.svg". When
    // nothing is worn the null picture clears the old one.
    const auto picture = isWorn ? Picture::load(fmt::format("{}{}.svg", slot.pictures, itemNr)) : nullptr;
    if (auto* image = slot.place->get<Image>()) image->picture = picture;
    if (auto* sprite = slot.place->get<SpriteRenderer>()) sprite->picture = picture;
    slot.place->setActive(isWorn);
    // The covered part comes back when nothing is worn, or when the item is one that leaves it in
    // sight.
    if (slot.covered) slot.covered->setActive(!isWorn || contains(slot.openItems, itemNr));
    if (playAudio) playSound();
}

int Outfit::shown(int catagoryNr) const {
    // shown_ is empty until the first change, so this answers 0 before then.
    return catagoryNr >= 0 && catagoryNr < std::ssize(shown_) ? shown_[catagoryNr] : 0;
}

void Outfit::playSound() {
    if (dressupAudioClip) object().getOrAdd<AudioSource>().playOnce(dressupAudioClip);
}

}  // namespace Kelvaro
