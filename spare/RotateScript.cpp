#include "engine/core/Time.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Turns all the time, or rocks to and fro.
class RotateScript : public engine::Component {
public:
    float rotationSpeed = 20;  // degrees a second
    bool pingPongRotationActive = true;
    float pingPongMax = 0.08f;  // the sine of half the angle at which it turns back
    bool rotateX = false, rotateY = false, rotateZ = false;

    void onFrame() override {
        const float turned = transform().rotation().z;
        const bool isTooFar =
            (rotationSpeed > 0 && turned > pingPongMax) || (rotationSpeed < 0 && turned < -pingPongMax);
        if (pingPongRotationActive && isTooFar) rotationSpeed = -rotationSpeed;

        const float degrees = rotationSpeed * engine::Time::delta;
        if (rotateX) transform().rotate(degrees, {1, 0, 0});
        if (rotateY) transform().rotate(degrees, {0, 1, 0});
        if (rotateZ) transform().rotate(degrees, {0, 0, 1});
    }

    FIELDS(rotationSpeed, pingPongRotationActive, pingPongMax, rotateX, rotateY, rotateZ)
};
REGISTER(RotateScript);

/// For a second turn of the same object.
class RotateScript2 : public RotateScript {};
REGISTER(RotateScript2);

}  // namespace Kelvaro
