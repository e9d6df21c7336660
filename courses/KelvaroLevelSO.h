#pragma once

#include <memory>
#include <string>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"
#include "engine/graphics/Picture.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro {

/// One level of a course: one game.
class KelvaroLevelSO : public engine::ContentAsset {
public:
    std::string scene;  // for the kinds of level that have no scene of their own
    SharedUtil::LevelTypeEnum levelType = SharedUtil::LevelTypeEnum::typeInstrument;
    int difficulty = 0;
    std::shared_ptr<engine::Picture> keySVGAsset;  // of a level that hands out a key
    engine::Color keyColor = engine::Color::clear();

    FIELDS(scene, levelType, difficulty, keySVGAsset, keyColor)
};

}  // namespace Kelvaro
