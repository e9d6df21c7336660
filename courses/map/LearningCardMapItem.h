#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The learning cards of a node. So far cards have no view: it shows the canvas that is meant for them.
class LearningCardMapItem : public engine::Component {
public:
    /// Whoever closes the canvas tells the avatar to go on; without one it goes on at once.
    void OpenLearningCard(engine::Ref<engine::SceneObject> canvas);
};

}  // namespace Kelvaro
