#pragma once

#include "creation/composer/records/KelvaroUserPerformScene.h"

namespace Kelvaro {

/// `present` with what has changed from `before` to `after`: single values, drum boxes and notes, so that
/// what others have changed meanwhile stays. Doing it twice changes no more. All three are in range, and have
/// four clips and `Perform::nobody` on empty positions.
KelvaroUserPerformScene withChanges(KelvaroUserPerformScene present, const KelvaroUserPerformScene& before,
                                    const KelvaroUserPerformScene& after);

}  // namespace Kelvaro
