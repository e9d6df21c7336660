/*
 * Acts out a gesture with the hand, as a slide between two things or as taps on them. show starts
 * a routine that waits for one tween after another and hides the object at the end. A touch hides
 * it sooner.
 */
#include "wordgames/host/HelpingHand.h"

#include "engine/animation/Tweens.h"
#include "engine/input/Input.h"

namespace Kelvaro {

using namespace engine;

REGISTER(HelpingHand);

namespace {
constexpr float lifted = 1.2f, pressed = 1;  // its size
}

void HelpingHand::show(const Gesture& gesture) {
    object().hide();  // ends what it was showing
    // A slide needs both ends, a tap only the first.
    if (!gesture.from || (!gesture.to && !gesture.isTap)) return;
    object().show();
    run(gesture.isTap ? tap(gesture) : slide(gesture));
}

void HelpingHand::appearAt(const SceneObject& thing) {
    transform().setPosition(thing.transform.position());
    transform().setLocalScale({lifted, lifted, 1});
    get<Image>()->color.a = 0;
}

// The gesture is taken by value, since the routine goes on after show has returned. The goal is
// read once, so a thing that moves meanwhile isn't followed.
Routine HelpingHand::slide(Gesture gesture) {
    const Vec2 to(gesture.to->transform.position());
    appearAt(*gesture.from);
    co_await tween(*this).fadeTo(1, 0.25f).scaleTo(pressed, 0.3f).wait(0.15f);
    co_await tween(*this).moveTo(to, 1).ease(Ease::InOutSine).wait(0.15f);
    co_await tween(*this).scaleTo(lifted, 0.25f).fadeTo(0, 0.25f);
    object().hide();
}

Routine HelpingHand::tap(Gesture gesture) {
    // Two taps on the first thing, then two on the second; a missing one is passed over.
    for (const auto& thing : {gesture.from, gesture.to}) {
        if (!thing) continue;
        appearAt(*thing);
        co_await tween(*this).fadeTo(1, 0.25f).wait(0.2f);
        for (int i = 0; i < 2; ++i)
            co_await tween(*this)
                .scaleTo(0.85f * pressed, 0.12f)
                .wait(0.08f)
                .scaleTo(lifted, 0.2f)
                .wait(0.1f);
        co_await tween(*this).fadeTo(0, 0.25f);
    }
    object().hide();
}

void HelpingHand::onFrame() {
    if (input().isTouching()) object().hide();
}

void HelpingHand::onDisable() { tweens().stop(object()); }

}  // namespace Kelvaro
