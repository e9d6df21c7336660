#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Lets its object float from side to side.
class MoveNotesOnboarding : public engine::Component {
public:
    float delayAnimation = 0, animationSpeed = 3;  // seconds before it begins, and of one sweep
    float animationDistance = 60;

    void onStart() override {
        engine::tween(*this)
            .moveBy({animationDistance, 0, 0}, animationSpeed)
            .ease(engine::Ease::InOutSine)
            .back()
            .forever()
            .delay(delayAnimation);
    }

    FIELDS(delayAnimation, animationSpeed, animationDistance)
};
REGISTER(MoveNotesOnboarding);

}  // namespace Kelvaro
