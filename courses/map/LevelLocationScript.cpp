#include "courses/map/LevelLocationScript.h"

#include <fmt/format.h>

#include <map>

#include "app/GameManagerScript.h"
#include "engine/core/Contains.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;

REGISTER(LevelLocationScript);

namespace {

constexpr Color playedColor{0.96f, 0.58f, 0.21f, 1};

Color ringColor(SharedUtil::LevelTypeEnum type) {
    static const std::map<SharedUtil::LevelTypeEnum, const char*> levelTypeImageColorHex{
        {typeInstrument, "#85FFA5"},
        {typeRhythm, "#CEC0F9"},
        {typeMelody, "#FCF2A7"},
        {typePiano, "#D35E5E"},
        {typeJam, "#52D1F3"},
        {typeRhythmTap, "#8B76B7"},
        {typeInstrumentFind, "#46BC86"},
        {typeMelodyFind, "#FFD777"},
        {typeRhythmFind, "#7849A5"},
        {typePianoLS, "#F59493"},
        {typeInstrumentQuick, "#036029"},
        {typeMatchTwo, "#258E50"},
        {typeInstrumentQuickFind, "#036029"},
        {typeReward, "#28867E"},
        {typeLearningCard, "#5D568E"},
        {typeMatchTwoRhythm, "#5B2481"},
        {typeMatchTwoMelody, "#E2B354"},
        {typeKeyReward, "#52D1F3"},
        {typeEduCardGuessSkillGame, "#F39F52"},
        {typeDiplomaCourseFinished, "#39698F"},
        {typeClapLS, "#F39F52"},
        {typeKaraokeLS, "#F39F52"},
    };
    Color color = Color::white();
    if (levelTypeImageColorHex.contains(type)) Color::parse(levelTypeImageColorHex.at(type), color);
    return color;
}

}  // namespace

// What a game needs to know of the level

bool LevelLocationScript::IsScrollLevelType(LevelTypeEnum type) {
    return contains(std::array{typePiano, typePianoLS, typeClapLS, typeKaraokeLS}, type);
}

void LevelLocationScript::handOver() const {
    GameManagerScript& game = *GameManagerScript::instance;
    LevelVisit visit = game.currentVisit().to(*kelvaroLevel, levelNr);
    if (kelvaroLevel->scene.empty() && !jamSceneName.empty()) visit.jamSceneName = jamSceneName;
    visit.fixedContrabassMidi = fixedContrabassMidi;
    game.visit(std::move(visit));
}

// Looks

void LevelLocationScript::UpdateLevelInfo() {
    // Only a node that shows its number can be known by it.
    if (number) {
        object().name = fmt::format("level{}", displayLevelNr);
        number->text = std::to_string(displayLevelNr);
    }
    updateBadge();
    setState(state_);
}

void LevelLocationScript::updateBadge() {
    if (!kelvaroCharacterSVGImage) return;
    const KelvaroCharacter musician = kelvaroLevel ? kelvaroLevel->kelvaroCharacter : KelvaroCharacter::None;
    const bool hasBadge =
        musician != KelvaroCharacter::None && std::size_t(musician) < kelvaroCharactersAssets.size();
    if (hasBadge) kelvaroCharacterSVGImage->picture = kelvaroCharactersAssets[std::size_t(musician)];
    kelvaroCharacterSVGImage->object().setActive(hasBadge);
}

void LevelLocationScript::setState(State state) {
    state_ = state;
    const bool isLocked = state == State::Locked, isPlayed = state == State::Played;
    outerImage->color = isPlayed ? playedColor : ringColor(levelType());
    innerImage->picture = isLocked ? lockedFace : isPlayed ? playedFace : playableFace;
    lock->setActive(isLocked);
    if (number) number->object().setActive(!isLocked);
    if (starsOuterImage)
        starsOuterImage->setActive((isPlayed || levelStarCount > 0) && levelType() != typeJam);
    animator->play(state == State::Playable ? "pulse" : "rest");
}

void LevelLocationScript::showStars(LevelStars earned) {
    levelStarCount = int(earned.count());
    for (std::size_t i = 0; i < std::min(stars.size(), earned.size()); ++i)
        if (earned[i]) stars[i]->picture = filledStar;
    setState(state_);
}

void LevelLocationScript::tap() {
    if (state_ != State::Locked) return onChosen();
    animator->playFromStart("wiggle");
    onRefused();
}

}  // namespace Kelvaro
