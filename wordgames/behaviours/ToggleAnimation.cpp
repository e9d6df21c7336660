/*
 * Scales the sign from 0 to 1 if the record says muted, else from 1 to 0. It is shown before it
 * grows and set inactive only after shrinking, so both can be seen.
 */
#include "wordgames/behaviours/ToggleAnimation.h"

#include "engine/animation/Tween.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ToggleAnimation);

void ToggleAnimation::ToggleOnOff() {
    const auto user = UserManagerScript::instance;
    const bool isOn = user && user->pdata().muteBackgroundSound;
    const float from = isOn ? 0 : 1;
    transform().setLocalScale({from, from, 1});
    if (isOn) object().show();
    tween(*this).scaleTo(1 - from, animationDuration).ease(Ease::InOutBack).then([&sign = object(), isOn] {
        sign.setActive(isOn);
    });
}

}  // namespace Kelvaro
