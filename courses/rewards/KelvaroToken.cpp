/*
 * Flies a reward token from one object to another and then destroys it. animateKelvaroToken()
 * places the token and starts fly(), which runs through the jump, the approach and the landing,
 * telling the counter on the way. Tweens that aren't awaited run alongside the next awaited step.
 */
#include "courses/rewards/KelvaroToken.h"

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroToken);

void KelvaroToken::onStart() {
    // Every other one, or a swarm of them would be a din.
    if (object().siblingIndex() % 2 == 0) get<AudioSource>()->play();
}

void KelvaroToken::animateKelvaroToken(const SceneObject& fromGO, SceneObject& toGO,
                                       Ref<KelvaroTokensUIButton> kelvaroTokensUIButton) {
    transform().setPosition(fromGO.transform.position());
    run(fly(&toGO, kelvaroTokensUIButton));
}

Routine KelvaroToken::fly(Ref<SceneObject> goal, Ref<KelvaroTokensUIButton> counter) {
    // The scale is read before it is set to zero, as the growth to 1.8 times its size is measured
    // from it.
    const Vec3 scale = transform().localScale();
    transform().setLocalScale(Vec3(0));
    tween(*this).scaleTo(1.8f * scale, 0.35f);
    co_await tween(*this).moveBy({0, 200, 0}, 0.45f);

    // Counters stand at the top of the screen, so it comes from below.
    const Vec3 beforeGoal =
        goal->transform.position() + object().parent()->transform.vectorToWorld({0, -150, 0});
    co_await tween(*this).moveTo(beforeGoal, 0.8f).ease(Ease::InOutQuad);

    tween(*this).scaleTo(0, 0.45f).ease(Ease::InQuad);
    tween(*this).moveTo(goal->transform.position(), 0.45f);
    // The counter goes up as the last leg begins, not when it ends.
    if (counter) {
        counter->addTokens(worth);
        KelvaroTokensUIButton::UpdateAllUserKelvaroTokensUI(false);
    }
    // Slightly longer than the two 0.45 second tweens above, so they finish before the token is
    // destroyed.
    co_await seconds(0.5);
    world().destroy(object());
}

}  // namespace Kelvaro
