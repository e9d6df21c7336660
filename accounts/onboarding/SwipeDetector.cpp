#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "engine/input/PointerEvent.h"

namespace Kelvaro {

/// Turns the pages of the pager above it. That takes no wish while it slides, so a swipe turns one.
class SwipeDetector : public engine::Component {
public:
    void onBeginDrag(engine::PointerEvent& event) override { event.isCarrying = false; }
    void onDrag(engine::PointerEvent& event) override {
        constexpr float least = 0.5f;  // pixels
        auto& pager = *object().getAbove<OnboardingQuorvanManager>();
        if (event.movement.x > least) pager.showPreviousScreen();
        if (event.movement.x < -least) pager.showNextScreen();
    }
};
REGISTER(SwipeDetector);

}  // namespace Kelvaro
