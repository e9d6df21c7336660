#include "courses/map/LearningCardMapItem.h"

#include "courses/map/PlayerIconMovementScript.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(LearningCardMapItem);

void LearningCardMapItem::OpenLearningCard(engine::Ref<engine::SceneObject> canvas) {
    if (canvas)
        canvas->show();
    else
        engine::world().find<PlayerIconMovementScript>()->checkIfWeShouldMoveToNextLevel();
}

}  // namespace Kelvaro
