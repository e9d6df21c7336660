#pragma once

#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// A card of the start hub.
struct HubCard {
    engine::Ref<engine::Box> placement;
    std::string scene;  // empty for the last one, which is the shop's
    std::shared_ptr<engine::Picture> icon;
    Narrator::Clip speech;

    FIELDS(placement, scene, icon, speech)
};

/// The start hub's strip of cards, which the child drags or steps through. The play button opens the card in
/// the middle.
class DragBetweenScenesScript : public engine::Component {
public:
    static constexpr const char* hubScene = "StartSelectionScreen_v2";

    std::vector<HubCard> cards;
    int closestScene = 2;
    bool dragScreenActive = true;
    engine::Ref<engine::SceneObject> playButton, shopButton, leftArrow, rightArrow;
    engine::Ref<engine::Box> slider, sliderSelector;
    engine::Ref<engine::Image> gameIcon;
    engine::Ref<engine::SceneObject> shopUI;
    engine::Ref<Narrator> narrator;

    void moveToClosestScene(bool overrideClosestSceneNr, int sceneNrToOverride = 0);
    void moveScreenToGameScreen(int gameScreenNr) { moveToClosestScene(true, gameScreenNr); }
    void moveToPreviousScene() { moveScreenToGameScreen(closestScene - 1); }
    void moveToNextScene() { moveScreenToGameScreen(closestScene + 1); }
    /// The one in the middle opens, any other comes there.
    void cardPressed(int cardNr);
    void playButtonPressed();
    /// Fades the play button.
    void startAlphaChange(float from, float too);

    void openShop() { shopUI->show(); }
    void closeShop() { shopUI->hide(); }
    void moveToShopScreen();

    void onStart() override;
    void onLateFrame() override { updateSliderSelectorPosition(); }
    void onBeginDrag(engine::PointerEvent& event) override;
    void onDrag(engine::PointerEvent& event) override;
    void onEndDrag(engine::PointerEvent& event) override;

    FIELDS(cards, closestScene, dragScreenActive, playButton, shopButton, leftArrow, rightArrow, slider,
           sliderSelector, gameIcon, shopUI, narrator)
    OPERATIONS(moveScreenToGameScreen, moveToPreviousScene, moveToNextScene, cardPressed, playButtonPressed,
               openShop, closeShop, moveToShopScreen)

private:
    int shopCard() const { return int(cards.size()) - 1; }
    float xOf(int cardNr) const { return cards[cardNr].placement->position.x; }
    int cardInMiddle() const;
    float pointerX(const engine::PointerEvent& event) const;
    void showControls();
    void updateSliderSelectorPosition();

    engine::Tween glide_;
    float offset_ = 0;             // of the strip from the finger
    float mouseAcceleration_ = 0;  // pixels to the right in the last step of a drag
    double movedAt_ = 0;           // when that was
    bool isLeaving_ = false;
};

}  // namespace Kelvaro
