#include "courses/content/KelvaroLevelSO.h"

#include <array>

#include "engine/core/Contains.h"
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

bool KelvaroLevelSO::usesDifficulty() const {
    using enum SharedUtil::LevelTypeEnum;
    return engine::contains(
        std::array{typeInstrument, typeInstrumentFind, typeInstrumentQuick, typeMatchTwo, typeMatchTwoRhythm,
                   typeMatchTwoMelody, typeMatchTwoSound, typeEduCardGuessSkillGame, typePiano},
        levelType);
}

bool KelvaroLevelSO::usesInputMethod() const {
    using enum SharedUtil::LevelTypeEnum;
    return (levelType == typePiano || levelType == typePianoLS) && !IsClapGame();
}

bool KelvaroLevelSO::IsClapGame() const {
    return isInScene("SkillGameClapLSPlayAlong") || name().starts_with("Clap");
}

bool KelvaroLevelSO::IsKaraokeGame() const {
    return isInScene("SkillGameKaraokeLSPlayAlong") || name().starts_with("Karaoke");
}

}  // namespace Kelvaro
