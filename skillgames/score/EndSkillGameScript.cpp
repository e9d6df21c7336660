/*
 * Brings up the end screen and links the score board to the star animation. onStart passes the
 * number of stars to the animation's component and sets the board's own stars moving; the
 * component later turns that number into an animator state. Leaving for the map goes through
 * goToMap, which waits for firstSight_.
 */
#include "skillgames/score/EndSkillGameScript.h"

#include "engine/animation/Animator.h"
#include "engine/scene/World.h"
#include "skillgames/round/SkillGameManagerScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(EndSkillGameScript);
REGISTER(EndGameAnimationFunctionCall);

void EndSkillGameScript::onStart() {
    // Comes before the return for karaoke levels, because goToMap asks firstSight_ on those as
    // well.
    firstSight_.begin();
    const auto* orchestrator = skillGameManager ? skillGameManager->get<SkillGameManagerScript>() : nullptr;
    if (orchestrator && orchestrator->levelType == SharedUtil::LevelTypeEnum::typeKaraokeLS) return;
    // With an orchestrator its board is the one used, even if it is empty; scoreScript isn't a
    // second choice then.
    if (const auto& board = orchestrator ? orchestrator->scoreGOScript : scoreScript) {
        endSkillGameAnimation->get<EndGameAnimationFunctionCall>()->starCounter = board->starCount;
        board->endGameStarMovement();
    }
    HideBackToMapButton();
}

void EndSkillGameScript::HideBackToMapButton() {
    if (SceneObject* button = world().findByName("BackToMapButton")) button->hide();
}

void EndSkillGameScript::goToMap() {
    if (firstSight_.isAnswered()) endSkillGameAnimation->get<EndGameAnimationFunctionCall>()->goBackToMap();
}

void EndGameAnimationFunctionCall::startStarAnimation() {
    constexpr const char* states[]{"EndSkillGame0Star", "EndSkillGame1Star", "EndSkillGame2Stars",
                                   "EndSkillGame3Stars"};
    // The count is the index: 2 gives "EndSkillGame2Stars". Outside 0 to 3 the name stays as it
    // was.
    if (starCounter >= 0 && starCounter < std::ssize(states)) starAnimationToPlay = states[starCounter];
    get<Animator>()->play(starAnimationToPlay);
}

void EndGameAnimationFunctionCall::startRemovingStarsAnimation() {
    get<Animator>()->play("EndSkillGameAnimationRemoveStars");
}

}  // namespace Kelvaro
