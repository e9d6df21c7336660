/*
 * Keeps what each musician wears, by category and charNr, and carries it to and from scenes. step
 * changes one item and shows it; readFrom only stores, so show must follow for the outfits to
 * change.
 */
#include "creation/composer/stage/BandDressUp.h"

#include "courses/musicians/CharacterScript.h"
#include "courses/outfit/Outfit.h"

namespace Kelvaro {

void BandDressUp::step(CharacterScript& character, Category category, int change) {
    // Costumes start at 1, the rest at 0. With an itemCount of 4, a step up from 4 brings a
    // costume to 1 and a hat to 0.
    const int first = category == costume ? 1 : 0;
    const int last = character.object().getBelow<Outfit>()->slots[category].itemCount;
    int& item = worn_[category][character.charNr];
    item += change;
    if (item > last) item = first;
    if (item < first) item = last;
    show(character);
}

void BandDressUp::show(CharacterScript& character) const {
    Outfit& outfit = *character.object().getBelow<Outfit>();
    outfit.lockCostume = false;
    for (Category category : {hat, accessory, glasses, costume})
        outfit.changeAccessorie(category, worn_[category][character.charNr], /*playAudio=*/false);
    outfit.lockCostume = true;
}

void BandDressUp::writeTo(KelvaroUserPerformScene& scene) const {
    scene.charHats = worn_[hat];
    scene.charAccessory = worn_[accessory];
    scene.charGlasses = worn_[glasses];
    scene.charCostumes = worn_[costume];
}

void BandDressUp::readFrom(const KelvaroUserPerformScene& scene) {
    // A scene without hats leaves everything as worn. The lists must stand in the order of
    // Category, which indexes worn_.
    if (!scene.charHats.empty())
        worn_ = {scene.charHats, scene.charAccessory, scene.charGlasses, scene.charCostumes};
}

}  // namespace Kelvaro
