#pragma once

#include <memory>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// "Settings/KelvaroRunSettings": what is made before the first scene.
class KelvaroRunSettingsSO : public engine::ContentAsset {
public:
    std::shared_ptr<engine::Template> gameManager;
    std::shared_ptr<engine::Template> userManager;

    FIELDS(gameManager, userManager)
};

}  // namespace Kelvaro
