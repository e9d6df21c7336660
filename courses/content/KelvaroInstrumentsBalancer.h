#pragma once

#include <string_view>
#include <vector>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// Makes single instruments of a level louder or softer.
class KelvaroInstrumentsBalancer : public engine::ContentAsset {
public:
    struct balanceInstrument {
        KelvaroCharacterInstruments kelvaroInstrument = KelvaroCharacterInstruments::Clap;
        float flatAttackChange = 0;

        FIELDS(kelvaroInstrument, flatAttackChange)
    };

    std::vector<balanceInstrument> balanceInstruments;

    /// For the instrument of exactly that name; 0 where it isn't listed.
    float attackChangeFor(std::string_view instrumentName) const;

    FIELDS(balanceInstruments)
};

}  // namespace Kelvaro
