#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

/// On a screen that waits for a child: after a minute in which nobody touches anything it holds still, and
/// moves only now and then. Else a computer that draws without a graphics chip would be busy with it all day.
class Doze : public Component {
public:
    void onFrame() override {
        constexpr double untilDozing = 60, rest = 17, stir = 3;  // seconds
        if (!input().events().empty()) touched_ = Time::realNow;
        const double dozing = Time::realNow - touched_ - untilDozing;
        holdStill(dozing >= 0 && std::fmod(dozing, rest + stir) < rest);
    }
    void onEnable() override { touched_ = Time::realNow; }
    void onDisable() override { holdStill(false); }

private:
    void holdStill(bool isStill) {
        if (std::exchange(isStill_, isStill) == isStill) return;
        constexpr int seldom = 4;  // pictures a second
        if (isStill) {
            moving_.clear();
            for (Animator* animator : world().findAll<Animator>())
                if (animator->isEnabled()) moving_.push_back(animator);
            usualFrameRate_ = std::exchange(device().targetFrameRate, seldom);
        } else {
            device().targetFrameRate = usualFrameRate_;
        }
        for (const Ref<Animator>& animator : moving_)
            if (animator) animator->setEnabled(!isStill);
    }

    double touched_ = 0;
    bool isStill_ = false;
    std::vector<Ref<Animator>> moving_;
    int usualFrameRate_ = 0;
};
REGISTER(Doze);

}  // namespace Kelvaro
