/*
 * The strip moves by shifting its own box: a card is in the middle when the box's x is minus the
 * card's x. Arrows, card presses and the end of a drag all go through `moveToClosestScene`, which
 * settles `closestScene`, starts the glide and brings the controls into line. A drag stops the
 * glide and sets the box directly. The slider follows from the box's position, so it is right
 * during both.
 */
#include "courses/hub/DragBetweenScenesScript.h"

#include <algorithm>
#include <cmath>

#include "app/GameManagerScript.h"
#include "app/road/HubRoute.h"
#include "engine/core/Time.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DragBetweenScenesScript);

void DragBetweenScenesScript::onStart() {
    get<Box>()->position.x = -xOf(closestScene);
    showControls();
    if (std::exchange(hubRoute().shopSelected, false)) moveToShopScreen();
    narrator->say(cards[closestScene].speech);
}

// From card to card

int DragBetweenScenesScript::cardInMiddle() const {
    const auto distance = [this](const HubCard& card) {
        // A card's distance from the middle is its x plus the box's: with the box at -800, the
        // card at 800 is at 0.
        return std::abs(card.placement->position.x + get<Box>()->position.x);
    };
    return int(std::ranges::min_element(cards, {}, distance) - cards.begin());
}

void DragBetweenScenesScript::moveToClosestScene(bool overrideClosestSceneNr, int sceneNrToOverride) {
    // Stepping past an end stays there, as -1 becomes 0. There must be at least one card.
    const int card = overrideClosestSceneNr ? std::clamp(sceneNrToOverride, 0, shopCard()) : cardInMiddle();
    if (std::exchange(closestScene, card) != card) narrator->say(cards[card].speech);
    glide_ = tween(*this).moveToAnchored({-xOf(card), get<Box>()->position.y}, 0.5f).ease(Ease::OutCubic);
    // Drops an `openShop` still waiting from `moveToShopScreen`, or the shop would open over
    // another card.
    cancelCalls();
    closeShop();
    showControls();
}

void DragBetweenScenesScript::showControls() {
    playButton->setActive(closestScene != shopCard());
    shopButton->setActive(closestScene == shopCard());
    leftArrow->setActive(closestScene > 0);
    rightArrow->setActive(closestScene < shopCard());
    gameIcon->picture = cards[closestScene].icon;
}

void DragBetweenScenesScript::updateSliderSelectorPosition() {
    // With cards from 0 to 3200 and the box at -800 the share is 0.25, which on a slider 400 wide
    // is -100 from its middle. The first and last card must lie apart.
    const float share = (-get<Box>()->position.x - xOf(0)) / (xOf(shopCard()) - xOf(0));
    sliderSelector->position.x = (std::clamp(share, 0.f, 1.f) - 0.5f) * slider->size.x;
}

// Dragging

float DragBetweenScenesScript::pointerX(const PointerEvent& event) const {
    // Measured in the parent, since the strip's own space moves along with the drag.
    const Transform& around = object().parent()->transform;
    return around.toLocal(event.pointOn(around)).x;
}

void DragBetweenScenesScript::onBeginDrag(PointerEvent& event) {
    event.isCarrying = false;
    glide_.stop();
    // Kept through the drag so that the strip doesn't jump to the finger: box -800 and finger 100
    // give -900, so a finger at 60 puts the box at -960.
    offset_ = get<Box>()->position.x - pointerX(event);
    mouseAcceleration_ = 0;
}

void DragBetweenScenesScript::onDrag(PointerEvent& event) {
    if (event.movement.x != 0) {
        mouseAcceleration_ = event.movement.x;
        movedAt_ = Time::realNow;
    }
    if (dragScreenActive) get<Box>()->position.x = pointerX(event) + offset_;
}

void DragBetweenScenesScript::onEndDrag(PointerEvent&) {
    constexpr float flick = 70;    // pixels
    constexpr double rest = 0.08;  // seconds; a finger that has stopped flicks nothing
    if (Time::realNow - movedAt_ > rest) mouseAcceleration_ = 0;
    // A flick to the right pulls in the card on the left.
    if (mouseAcceleration_ > flick) return moveToPreviousScene();
    if (mouseAcceleration_ < -flick) return moveToNextScene();
    moveToClosestScene(false);
}

// Opening

void DragBetweenScenesScript::cardPressed(int cardNr) {
    if (cardNr != closestScene) return moveScreenToGameScreen(cardNr);
    cardNr == shopCard() ? openShop() : playButtonPressed();
}

void DragBetweenScenesScript::playButtonPressed() {
    moveToClosestScene(false);
    const std::string& scene = cards[closestScene].scene;
    // The scene is tested first, so that a card without one doesn't set the lock against loading
    // twice.
    if (scene.empty() || std::exchange(isLeaving_, true)) return;
    GameManagerScript::instance->loadSpecificLevelThroughLoadingScene(scene,
                                                                      ScreenOrientation::LandscapeLeft);
}

void DragBetweenScenesScript::startAlphaChange(float from, float too) {
    auto& group = playButton->getOrAdd<CanvasGroup>();
    tween(group).value(from, too, 0.3f, [&group](float alpha) { group.alpha = alpha; });
}

void DragBetweenScenesScript::moveToShopScreen() {
    moveScreenToGameScreen(shopCard());
    // Has to follow the move, which cancels waiting calls.
    callLater(&DragBetweenScenesScript::openShop, 1);
}

}  // namespace Kelvaro
