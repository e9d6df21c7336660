#pragma once

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// A card that teaches one thing about music. Levels name theirs.
class LearningCardSO : public engine::ContentAsset {};

}  // namespace Kelvaro
