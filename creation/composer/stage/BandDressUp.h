#pragma once

#include <array>

#include "creation/composer/records/KelvaroUserPerformScene.h"

namespace Kelvaro {

class CharacterScript;

/// What each type of musician wears in a performance. It belongs to the performance: what the player has
/// chosen for the mascots elsewhere is neither shown nor changed.
class BandDressUp {
public:
    /// As an `Outfit` has its slots.
    enum Category { hat, accessory, glasses, costume };

    /// To the next or the previous item, and round. Item 0 is none, which a costume never is.
    void step(CharacterScript& character, Category category, int change);
    void show(CharacterScript& character) const;

    void writeTo(KelvaroUserPerformScene& scene) const;
    /// A scene without hats changes nothing.
    void readFrom(const KelvaroUserPerformScene& scene);

private:
    using ByType = KelvaroUserPerformScene::Numbers;

    std::array<ByType, 4> worn_{ByType(4, 0), ByType(4, 0), ByType(4, 0), ByType(4, 1)};  // by category
};

}  // namespace Kelvaro
