#include "wordgames/host/HelpingHand.h"

#include "engine/animation/Tweens.h"
#include "engine/input/Input.h"

namespace Kelvaro {

using namespace engine;

REGISTER(HelpingHand);

void HelpingHand::show(const Gesture& gesture) {
    object().hide();  // ends what it was showing
    if (!gesture.from || !gesture.to) return;
    object().show();
    run(perform(gesture));
}

Routine HelpingHand::perform(Gesture gesture) {
    constexpr float lifted = 1.2f, pressed = 1;
    const Vec2 to(gesture.to->transform.position());
    transform().setPosition(gesture.from->transform.position());
    transform().setLocalScale({lifted, lifted, 1});
    get<Image>()->color.a = 0;
    co_await tween(*this).fadeTo(1, 0.25f).scaleTo(pressed, 0.3f).wait(0.15f);
    co_await tween(*this).moveTo(to, 1).ease(Ease::InOutSine).wait(0.15f);
    co_await tween(*this).scaleTo(lifted, 0.25f).fadeTo(0, 0.25f);
    object().hide();
}

void HelpingHand::onFrame() {
    if (input().touchCount() > 0) object().hide();
}

void HelpingHand::onDisable() { tweens().stop(object()); }

}  // namespace Kelvaro
