#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Stretches its box, whose pivot is at its left end, from one object to another or to a finger.
class ConnectLine : public engine::Component {
public:
    engine::Ref<engine::SceneObject> from, to;
    engine::Vec3 end{0};  // in the world, where there is no `to`

    void onLateFrame() override;
};

}  // namespace Kelvaro
