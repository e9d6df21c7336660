#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace Kelvaro::SharedUtil {

/// Tells how far the present frame lies between the last two fixed steps, for objects that move
/// in fixed steps and should be seen to move evenly. There is one, and it outlives its scene.
class InterpolationFactorController : public engine::Component {
public:
    static constexpr int ORDER_EXECUTION = -1000;
    static inline engine::Ref<InterpolationFactorController> Instance;
    /// 0 is the step before the latest, 1 the latest; more when the next one is late.
    static inline float Factor = 1;

    void onCreate() override;
    void onStart() override;
    void onFixedStep() override;
    void onFrame() override { updateFactor(); }

    /// The objects that need it have their turn before this one.
    void updateFactor();

private:
    std::array<double, 2> _lastFixedUpdates{};  // game time
    int _lastIndex = 0;                         // of the latest
};

}  // namespace Kelvaro::SharedUtil
