#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The rig of a musician with a single movement, which a tap brings too.
class MonsterController : public engine::Component {
public:
    engine::Ref<engine::SceneObject> playAnimatorGO;

    void Play();
    void onClick(engine::PointerEvent&) override { Play(); }

    FIELDS(playAnimatorGO)
    OPERATIONS(Play)
};

}  // namespace Kelvaro
