/*
 * Draws an object between its last two fixed-step places without disturbing the steps. Each fixed
 * step saves its outcome in the older of two slots, each frame shows a blend of both, and the end
 * of the frame puts the latest saved place back. Both routines run from onEnable until onDisable.
 */
#include "spare/InterpolationObjectController.h"

#include "spare/InterpolationFactorController.h"

namespace Kelvaro::SharedUtil {

REGISTER(InterpolationObjectController);

void InterpolationObjectController::onEnable() {
    ResetTransforms();
    run(restoreEachFrame());
    run(saveEachFixedStep());
}

void InterpolationObjectController::onDisable() { stopRoutines(); }

engine::Routine InterpolationObjectController::restoreEachFrame() {
    while (true) {
        co_await engine::endOfFrame();
        BeforeFixedUpdate();
    }
}

engine::Routine InterpolationObjectController::saveEachFixedStep() {
    while (true) {
        co_await engine::fixedStep();
        AfterFixedUpdate();
    }
}

// Runs at the end of every frame, whether or not a step follows, so a blended place is never taken
// for a real one.
void InterpolationObjectController::BeforeFixedUpdate() { apply(_transforms[_index]); }

void InterpolationObjectController::AfterFixedUpdate() {
    _index = 1 - _index;
    _transforms[_index] = CurrentTransformData();
}

void InterpolationObjectController::ResetTransforms() {
    // With both slots alike there is nothing to blend, so the object doesn't glide in from an old
    // place.
    _index = 0;
    _transforms.fill(CurrentTransformData());
}

InterpolationObjectController::TransformData InterpolationObjectController::CurrentTransformData() const {
    return {transform().localPosition(), transform().localRotation(), transform().localScale()};
}

void InterpolationObjectController::apply(const TransformData& data) {
    transform().setLocalPosition(data.position);
    transform().setLocalRotation(data.rotation);
    transform().setLocalScale(data.scale);
}

void InterpolationObjectController::onFixedStep() { fixedUpdate(); }

void InterpolationObjectController::onFrame() {
    const TransformData& start = _transforms[1 - _index];
    // The last frame's end restored the latest step, so this is that place plus whatever has moved
    // the object since.
    const TransformData end = CurrentTransformData();
    // This object's turn comes before the controller's own, so the factor would otherwise be a
    // frame old.
    if (auto& factor = InterpolationFactorController::Instance) factor->updateFactor();
    // A late step can bring the factor to 1.5; held at 1, the object waits at its latest place.
    // From x = 2 to x = 4, a share of 0.25 shows 2.5.
    const float share = glm::clamp(InterpolationFactorController::Factor, 0.f, 1.f);
    apply({glm::mix(start.position, end.position, share), glm::slerp(start.rotation, end.rotation, share),
           glm::mix(start.scale, end.scale, share)});
}

}  // namespace Kelvaro::SharedUtil
