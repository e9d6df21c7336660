#pragma once

#include <optional>

#include "creation/composer/records/ReceivedScenes.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/cloud/DatabaseReference.h"

// What the two ways of sharing a stage have in common.
namespace Kelvaro {

/// With four clips, and `Perform::nobody` on empty positions: an empty clip is only that.
KelvaroUserPerformScene captureSharedScene(const Kelvaromal& stage);
/// While the loop runs on.
void applySharedScene(Kelvaromal& stage, KelvaroUserPerformScene scene);

/// Where the devices of this family or school meet; none without an account.
std::optional<engine::DatabaseReference> fib_zindleTunesReference();

}  // namespace Kelvaro
