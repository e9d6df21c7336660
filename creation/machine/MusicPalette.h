#pragma once

#include <string>
#include <vector>

#include "creation/machine/MusicBlockDrag.h"
#include "engine/assets/ContentAsset.h"

namespace Kelvaro {

class MusicMachineSettingsSO final : public engine::ContentAsset {
public:
    /// The accounts, by e-mail address, whose notes have the other set of colours.
    std::vector<std::string> altColourAddresses;

    FIELDS(altColourAddresses)
};

/// The pieces below its object. Slots take their looks from them.
class MusicPalette : public engine::Component {
public:
    engine::Ref<MusicMachineSettingsSO> settings;

    engine::Color colorOf(int noteValue) const;
    /// As the child calls it.
    std::string nameOf(int noteValue) const;
    /// None for an empty slot.
    std::shared_ptr<engine::Picture> pictureOf(const Machine::Rhythm& rhythm) const;
    /// Hides the notes that are longer than a bar.
    void fitTo(int timeSignature);
    void checkForAltColours();

    FIELDS(settings)

private:
    std::vector<MusicBlockDrag*> pieces() const;
    const MusicBlockDrag* pieceOf(int noteValue) const;
};

}  // namespace Kelvaro
