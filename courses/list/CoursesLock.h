#pragma once

#include <memory>

#include "courses/content/KelvaroCourseSO.h"
#include "engine/animation/Tween.h"
#include "engine/core/Event.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

class KelvaroCourses;

/// A gate in the list of courses, with one lock for each key that it asks for. A key is seen to open its
/// lock once; after the last one the gate swings open and leaves the row.
///
/// The animator beside it takes the flag "GateStart", and calls `swingOpen` and `leaveRow` on its way.
class CoursesLock : public engine::Component {
public:
    /// Its animator knows "shut" and "open"; its child "key" is the picture of the key.
    std::shared_ptr<engine::Template> lockTemplate;
    engine::Ref<engine::SceneObject> locksParent;
    engine::Event<> onSwungOpen;
    engine::Event<> onRefused;  // it was tapped while it is locked

    bool thisGateIsLocked = false;  // as last checked

    void updateLock(KelvaroCourseSO& gateAsset, KelvaroCourses& list);
    void checkIfUserHasUnlockedLocks();
    /// The last key is on its way, and the doors are still shut.
    bool isBeingUnlocked() const { return stage_ == Stage::Unlocking; }

    void knock();
    void scrollToLock();
    void swingOpen();
    void leaveRow();

    void onDisable() override { stage_ = Stage::AtRest; }

    FIELDS(lockTemplate, locksParent, onSwungOpen, onRefused)
    OPERATIONS(knock, swingOpen, leaveRow)

private:
    enum class Stage { AtRest, Unlocking, SwungOpen };

    /// Whether a key is being seen for the first time.
    bool showLocks();
    void showGate();

    engine::Ref<KelvaroCourseSO> kelvaroCourseLock;
    engine::Ref<KelvaroCourses> list_;
    Stage stage_ = Stage::AtRest;
    float width_ = 0;  // in the row, while it stands there
    engine::Tween leaving_;
};

}  // namespace Kelvaro
