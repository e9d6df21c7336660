#pragma once

#include "courses/content/KelvaroLevelSO.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// Shows the learning cards of a node one after another, and then has the avatar walk on.
class LearningCardMapItem : public engine::Component {
public:
    std::shared_ptr<engine::Template> learningCardPrefab;
    int currentLearningCard = 0;

    /// From the level's first card on. Without a canvas it makes one.
    void OpenLearningCard(KelvaroLevelSO& level, engine::Ref<engine::SceneObject> canvas);

    FIELDS(learningCardPrefab)

private:
    bool openAnotherLearningCardIfAvailable();
    void goOn();

    engine::Ref<KelvaroLevelSO> kelvaroLevelRef;
    engine::Ref<engine::SceneObject> canvasRef;
};

}  // namespace Kelvaro
