/*
 * Tells what a level's game is like: stars, results and settings go by the kind that belongs to
 * its type, clapping and karaoke by the open scene or the level's name.
 */
#include "courses/content/KelvaroLevelSO.h"

#include "courses/content/LevelKinds.h"
#include "engine/scene/Scenes.h"

namespace Kelvaro {

REGISTER(KelvaroLevelSO);

namespace {

bool isInScene(std::string_view name) {
    // Part of the scene's name is enough. While such a scene is open, the answer is the same for
    // every level.
    return engine::scenes().activeName().find(name) != std::string::npos;
}

}  // namespace

std::string_view KelvaroLevelSO::game() const {
    using enum SharedUtil::LevelTypeEnum;
    // Spelling games share one type, so the scene tells them apart.
    if (levelType == wendrel_SpellingGame) return scene;
    return engine::EnumNames<SharedUtil::LevelTypeEnum>::of(IsClapGame() ? typeClapLS : levelType);
}

bool KelvaroLevelSO::givesStars() const { return kindOf(levelType).givesStars; }

bool KelvaroLevelSO::keepsResult() const { return kindOf(levelType).keepsResult; }

bool KelvaroLevelSO::usesDifficulty() const { return kindOf(levelType).usesDifficulty; }

bool KelvaroLevelSO::usesInputMethod() const { return kindOf(levelType).usesInputMethod && !IsClapGame(); }

bool KelvaroLevelSO::IsClapGame() const {
    return isInScene("SkillGameClapLSPlayAlong") || name().starts_with("Clap");
}

bool KelvaroLevelSO::IsKaraokeGame() const {
    return isInScene("SkillGameKaraokeLSPlayAlong") || name().starts_with("Karaoke");
}

}  // namespace Kelvaro
