#include "courses/content/KelvaroLevelSO.h"

#include "engine/scene/Scenes.h"

namespace Kelvaro {

REGISTER(KelvaroLevelSO);

namespace {

bool isInScene(std::string_view name) {
    return engine::scenes().activeName().find(name) != std::string::npos;
}

}  // namespace

bool KelvaroLevelSO::givesStars() const {
    using enum SharedUtil::LevelTypeEnum;
    return levelType != typeJam && levelType != typeReward && levelType != typeLearningCard &&
           levelType != typeKeyReward && levelType != typeDiplomaCourseFinished;
}

bool KelvaroLevelSO::keepsResult() const {
    using enum SharedUtil::LevelTypeEnum;
    return levelType == wendrel_Instructions || levelType == wendrel_Wordbook ||
           levelType == wendrel_Questions || levelType == wendrel_SpellingGame;
}

bool KelvaroLevelSO::IsClapGame() const {
    return isInScene("SkillGameClapLSPlayAlong") || name().starts_with("Clap");
}

bool KelvaroLevelSO::IsKaraokeGame() const {
    return isInScene("SkillGameKaraokeLSPlayAlong") || name().starts_with("Karaoke");
}

}  // namespace Kelvaro
