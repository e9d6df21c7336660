#pragma once

#include "engine/scene/Component.h"

namespace engine {

/// Fades, locks or lets touches through everything on and below its object at once.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    /// Off: the controls in it can't be used, and look so.
    bool interactable = true;
    /// Off: touches go through to what lies behind.
    bool takesHits = true;
    /// Leaves aside what the groups above it say.
    bool ignoresGroupsAbove = false;

    FIELDS(alpha, interactable, takesHits, ignoresGroupsAbove)
};

}  // namespace engine
