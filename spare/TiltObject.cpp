#include "engine/scene/Component.h"

namespace Kelvaro {

/// Slides as the device is tilted: the farther back it stands, the faster and farther.
class TiltObject : public engine::Component {
public:
    static constexpr float restingTilt = -0.35f;  // of a tablet in the hands

    float xTiltSpeed = 0.2f, yTiltSpeed = 0.2f;
    float xAccelerationInputOverride = 0, yAccelerationInputOverride = 0;
    engine::Vec2 acceleration{0, restingTilt};  // a desktop has no sensor

    void onStart() override { start_ = transform().localPosition(); }

    void onFrame() override {
        const float x = xAccelerationInputOverride, y = yAccelerationInputOverride;
        const engine::Vec2 tilt{x != 0 ? x : acceleration.x * xTiltSpeed,
                                y != 0 ? y : (acceleration.y - restingTilt) * yTiltSpeed};
        const engine::Vec2 limit{start_.z / 2, start_.z / 4};
        engine::Vec3 place = transform().localPosition();
        for (int axis : {0, 1}) {
            const float step = tilt[axis] * limit[axis], gone = place[axis] - start_[axis];
            if ((step > 0 ? gone : -gone) < limit[axis]) place[axis] += step;
        }
        transform().setLocalPosition(place);
    }

    FIELDS(xTiltSpeed, yTiltSpeed, xAccelerationInputOverride, yAccelerationInputOverride, acceleration)

private:
    engine::Vec3 start_{0};
};
REGISTER(TiltObject);

}  // namespace Kelvaro
