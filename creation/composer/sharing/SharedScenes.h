#pragma once

#include <optional>

#include "creation/composer/files/PerformFiles.h"
#include "creation/composer/records/ReceivedScenes.h"
#include "engine/cloud/DatabaseReference.h"

// What the two ways of sharing a stage have in common.
namespace Kelvaro {

/// The child's own stage, also while the gallery's tunes are shown on it.
KelvaroUserPerformScene captureSharedScene(const Kelvaromal& stage);

/// Puts on that stage what all have in common now, and over it what the child has changed since that was
/// `before`; none where it comes in. The loop runs on. Where it would lose notes of the child's, the stage is
/// first saved under a free name: another tune takes its place, or somebody has sent away the musician who
/// had just played them.
void takeOver(const PerformFiles& files, const KelvaroUserPerformScene& common,
              const std::optional<KelvaroUserPerformScene>& before);
/// As this player leaves it: of what is gone by their return, only what they had played themselves is missed.
void rememberShared(const Kelvaromal& stage, const KelvaroUserPerformScene& common);

/// Where the devices of this family or school meet; none without an account.
std::optional<engine::DatabaseReference> fib_zindleTunesReference();

}  // namespace Kelvaro
