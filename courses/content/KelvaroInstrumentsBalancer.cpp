/*
 * Looks up an instrument's change of loudness by its enum name; where it is listed twice, the
 * first entry counts.
 */
#include "courses/content/KelvaroInstrumentsBalancer.h"

namespace Kelvaro {

REGISTER(KelvaroInstrumentsBalancer);

float KelvaroInstrumentsBalancer::attackChangeFor(std::string_view instrumentName) const {
    for (const balanceInstrument& entry : balanceInstruments)
        if (engine::EnumNames<KelvaroCharacterInstruments>::of(entry.kelvaroInstrument) == instrumentName)
            return entry.flatAttackChange;
    return 0;
}

}  // namespace Kelvaro
