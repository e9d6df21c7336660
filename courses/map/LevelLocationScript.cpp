/*
 * Draws a node and passes its level on to the game manager. `UpdateLevelInfo` and `showStars` both
 * end in `setState` with the state kept, so that ring, face, lock, number and stars are settled in
 * one place. The state itself comes from outside and decides what a tap sets off.
 */
#include "courses/map/LevelLocationScript.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "courses/content/LevelKinds.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;

REGISTER(LevelLocationScript);

namespace {

constexpr Color playedColor{0.96f, 0.58f, 0.21f, 1};

Color ringColor(SharedUtil::LevelTypeEnum type) {
    Color color = Color::white();
    Color::parse(kindOf(type).ringColor, color);
    return color;
}

}  // namespace

// What a game needs to know of the level

bool LevelLocationScript::IsScrollLevelType(LevelTypeEnum type) {
    return kindOf(type).game == kindOf(typePiano).game;
}

// Needs `kelvaroLevel`. The node's own jam scene counts only where the level names no scene.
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
    // The musician's enum value is the index of the picture, so one beyond the list gets no badge
    // instead of a read past its end.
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
    // Stars won before show on a locked or playable node too, but a jam's holder stays hidden.
    if (starsOuterImage)
        starsOuterImage->setActive((isPlayed || levelStarCount > 0) && levelType() != typeJam);
    animator->play(state == State::Playable ? "pulse" : "rest");
}

void LevelLocationScript::showStars(LevelStars earned) {
    levelStarCount = int(earned.count());
    // Stops at the shorter of the two, as the node may have fewer images than there are flags.
    // With the first and third flag set, those two images are filled and the count is 2.
    for (std::size_t i = 0; i < std::min(stars.size(), earned.size()); ++i)
        if (earned[i]) stars[i]->picture = filledStar;
    setState(state_);
}

void LevelLocationScript::tap() {
    // A played node counts as open and can be chosen again.
    if (state_ != State::Locked) return onChosen();
    animator->playFromStart("wiggle");
    onRefused();
}

}  // namespace Kelvaro
