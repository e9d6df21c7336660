/*
 * Shows the cards of one level as a chain: each card that closes calls `goOn`, which opens the
 * next or, when none is left, asks the avatar in the scene whether to move on.
 */
#include "courses/map/LearningCardMapItem.h"

#include "courses/learningcards/LearningCard.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LearningCardMapItem);

void LearningCardMapItem::OpenLearningCard(KelvaroLevelSO& level, Ref<SceneObject> canvas) {
    constexpr int aboveControls = 30;
    if (canvas) canvasRef = canvas;
    if (!canvasRef) {
        canvasRef = &world().add("learningCardCanvas");
        canvasRef->add<Canvas>().sortingOrder = aboveControls;
    }
    kelvaroLevelRef = &level;
    // One before the first, as the search steps forward before it looks.
    currentLearningCard = -1;
    goOn();
}

void LearningCardMapItem::goOn() {
    if (openAnotherLearningCardIfAvailable()) return;
    if (auto* avatar = world().find<PlayerIconMovementScript>()) avatar->checkIfWeShouldMoveToNextLevel();
}

bool LearningCardMapItem::openAnotherLearningCardIfAvailable() {
    const auto& cards = kelvaroLevelRef->learningCards;
    // The signed size matters: against an unsigned one, -1 would count as huge and end the loop at
    // once. Empty entries are passed over, so a list of nothing else ends like an empty one.
    while (++currentLearningCard < std::ssize(cards)) {
        if (!cards[currentLearningCard]) continue;
        LearningCard& card = *learningCardPrefab->make(canvasRef.get()).get<LearningCard>();
        card.learningCard = cards[currentLearningCard];
        card.kelvaroLevel = kelvaroLevelRef;
        card.onClosed.connect(*this, [this] { goOn(); });
        card.InitCard(/*withBackground=*/true, /*muteMidiSound=*/false);
        return true;
    }
    return false;
}

}  // namespace Kelvaro
