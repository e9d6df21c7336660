#pragma once

#include <vector>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// A colour with a name.
class KelvaroColorSO : public engine::ContentAsset {
public:
    engine::Color color;

    FIELDS(color)
};

/// Colours to choose from.
class KelvaroColorLibrarySO : public engine::ContentAsset {
public:
    std::vector<engine::Ref<KelvaroColorSO>> kelvaroColorSOs;

    FIELDS(kelvaroColorSOs)
};

}  // namespace Kelvaro
