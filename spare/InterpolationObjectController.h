#pragma once

#include <array>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Kelvaro::SharedUtil {

/// Lets an object that moves in fixed steps be seen between its last two places, at the share
/// that `InterpolationFactorController` tells. The steps themselves always find it where the
/// latest one left it.
class InterpolationObjectController : public engine::Component {
public:
    static constexpr int ORDER_EXECUTION = -1001;

    /// Within the parent.
    struct TransformData {
        engine::Vec3 position{0};
        engine::Quat rotation{1, 0, 0, 0};
        engine::Vec3 scale{1};
    };

    /// In every fixed step.
    engine::Event<> fixedUpdate;

    void onEnable() override;
    void onDisable() override;
    void onFixedStep() override;
    void onFrame() override;

    /// Puts the object back where the latest fixed step left it.
    void BeforeFixedUpdate();
    /// Notes where it is now as the latest.
    void AfterFixedUpdate();
    void ResetTransforms();
    TransformData CurrentTransformData() const;

    FIELDS(fixedUpdate)

private:
    engine::Routine restoreEachFrame();
    engine::Routine saveEachFixedStep();
    void apply(const TransformData& data);

    std::array<TransformData, 2> _transforms;
    int _index = 0;  // of the latest
};

}  // namespace Kelvaro::SharedUtil
