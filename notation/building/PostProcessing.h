#pragma once

#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Marks a clef, and remembers where it stood at first.
class NodePositionLock final : public engine::Component {
public:
    Vec3 lockedLocalPosition{0}, lockedWorldPosition{0};
    bool useLockedPosition = false;

    void onStart() override;

    FIELDS(useLockedPosition)
};

}  // namespace Kelvaro::Notation

namespace Kelvaro::Notation::NotationHelper {

/// Shapes what was built below `parent` for display: tells staff lines and ledger lines from other lines,
/// and where the controller scrolls, parts clef, key and time from what moves.
void PostProcessNotation(SceneObject& parent);
/// Moves the object to a point of the world; its children stay where they are.
void SetSimpleObjectPivot(SceneObject& object, Vec3 pivot);
/// A copy below `parent` that has the original's shapes too.
SceneObject& copyDrawn(SceneObject& original, SceneObject& parent);

}  // namespace Kelvaro::Notation::NotationHelper
