/*
 * Animates one card and decides whether a tap on it counts. spawnCard lets the card grow and then
 * makes it selectable; showCard turns a memory card over, or just bounces an instrument card, and
 * then raises onChosen.
 */
#include "skillgames/cards/Card.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Card);

void Card::spawnCard() {
    svgImage->picture = cardType == CardType::InstrumentCard ? sVGAsset : backSideAsset;
    run(spawnCardCO());
}

Routine Card::spawnCardCO() {
    face->transform.setLocalScale({0, 0, 1});
    co_await tween(*face).scaleTo(1, 1).ease(Ease::OutBack).delay(0.1f);
    canBeSelected = true;
}

void Card::showCard() {
    if (!isCardSelectable()) return;
    if (cardType == CardType::InstrumentCard) return selectCard();
    if (!sVGAsset) return logError("SVG Graphic missing from card");
    run(showCardCO());
}

void Card::selectCard() {
    tween(*face).scaleTo(0.85f, cardAnimationSpeed / 2).scaleTo(1, cardAnimationSpeed);
    onChosen();
}

Routine Card::turnTo(std::shared_ptr<Picture> picture) {
    cardAudioGO->play();
    // The turn is a squeeze to zero width, so the picture changes while the card can't be seen.
    co_await tween(*face).scaleTo(Vec3(0, 1, 1), cardAnimationSpeed / 2).ease(Ease::InSine);
    svgImage->picture = picture;
    tween(*face).scaleTo(1, cardAnimationSpeed).ease(Ease::OutBack);
}

Routine Card::showCardCO() {
    isFaceUp_ = true;
    run(turnTo(sVGAsset));
    // Half the animation time, 0.11 s by default, is when the front appears.
    co_await seconds(cardAnimationSpeed / 2);
    if (soundAudioClip) get<AudioSource>()->playOnce(soundAudioClip);
    onChosen();
}

Routine Card::hideCardCO() {
    co_await seconds(0.6f);
    run(turnTo(backSideAsset));
    // The squeeze and the widening together: 0.5 + 1 times the speed, 0.33 s by default. Until
    // then the card can't be selected.
    co_await seconds(1.5f * cardAnimationSpeed);
    isFaceUp_ = false;
}

Routine Card::flash(Ref<SceneObject> frame) {
    frame->show();
    co_await seconds(1.5f);
    // A pair keeps its frame, so that it stands apart from a card that waits for its twin.
    if (!cardUsed) frame->hide();
}

}  // namespace Kelvaro
