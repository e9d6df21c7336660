/*
 * Paints one offer and carries it from tap to purchase. The manager above it deals out `storeItem`
 * and calls `refreshItem`; a press opens the question, and `confirmBuy` pays, puts the thing on,
 * and has the token counter and the manager's lists brought up to date. Only then does a copy of
 * the card celebrate and lead to the item's own screen. Sounds, counter and hub are the manager's,
 * so a card works only somewhere below one.
 */
#include "courses/store/KelvaroStoreItem.h"

#include "courses/hub/DragBetweenScenesScript.h"
#include "courses/outfit/Outfit.h"
#include "courses/rewards/KelvaroTokensUIButton.h"
#include "courses/store/KelvaroStoreManager.h"
#include "courses/store/Purchase.h"
#include "engine/animation/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroStoreItem);

KelvaroStoreManager& KelvaroStoreItem::kelvaroStoreManager() const {
    return *object().getAbove<KelvaroStoreManager>();
}

bool KelvaroStoreItem::isSold() const {
    return storeItem->checkIfItemHasBeenBought(UserManagerScript::instance.get());
}

void KelvaroStoreItem::refreshItem() {
    object().setActive(bool(storeItem));
    // Without an item there is nothing to paint, and every line below reads from it.
    if (!storeItem) return;
    itemImage->picture = storeItem->sprite;
    costLabel->text = std::to_string(storeItem->cost);
    backgroundImage->picture = storeItem->backgroundSprite ? storeItem->backgroundSprite : backgroundSprite;
    characterImage->picture = storeItem->characterSVGImage;
    characterImage->setEnabled(characterImage->picture != nullptr);
}

void KelvaroStoreItem::itemPressed() {
    // Closes the windows of all cards, this one's too, so that at most one question is open. It
    // has to come before the next line, which would otherwise be undone.
    kelvaroStoreManager().deselectAllItems();
    confirmWindow->setActive(!isSold());
    kelvaroStoreManager().storeTickSoundItem->play();
}

void KelvaroStoreItem::confirmCancel() {
    confirmWindow->hide();
    kelvaroStoreManager().storeTickSoundItem->play();
}

void KelvaroStoreItem::confirmBuy() {
    confirmWindow->hide();
    // `purchase` also says false for an owned item or a missing player. Both are ruled out here,
    // so that false can only mean too few tokens below.
    if (!UserManagerScript::instance || isSold()) return;
    if (!purchase(*storeItem)) return insufficientFunds();
    Outfit::choose(savedAs(storeItem->kelvaroCharacter), int(storeItem->itemCatagory), storeItem->itemNr);
    kelvaroStoreManager().kelvaroTokensUIButton->updateKelvaroTokensUI(true);
    // This changes the lists alone: the card keeps its `storeItem`, which the animation still
    // reads.
    kelvaroStoreManager().removeAllOwnedItemsFromLists();
    animateItemBought();
}

void KelvaroStoreItem::insufficientFunds() {
    // Back to white, and not to what it finds: that is grey if the child tries twice.
    Graphic& counter = *kelvaroStoreManager().kelvaroTokensUIButton->get<Graphic>();
    counter.color = {0.5f, 0.5f, 0.5f, 1};
    tween(counter).colorTo(Color::white(), 1);
    kelvaroStoreManager().insufficientFundsSound->play();
}

/// The copy stands beside the store's panel, which closes while it is still to be seen.
void KelvaroStoreItem::animateItemBought() {
    const Ref<DragBetweenScenesScript> hub = kelvaroStoreManager().dragBetweenScenesScript;
    SceneObject& copy = world().copy(object(), hub->shopUI->parent());
    copy.name = "bought";
    copy.add<CanvasGroup>().takesHits = false;
    copy.get<KelvaroStoreItem>()->celebration->show();
    Box& box = *copy.get<Box>();
    // Anchors and pivot in the middle, with no offset, centre the copy in its new parent wherever
    // the card was.
    box.anchorMin = box.anchorMax = box.pivot = Vec2(0.5f);
    box.position = Vec2(0);
    // Grows to double size in one second, then moves the hub, shrinks to nothing in three more and
    // is destroyed. The steps hold the hub, the screen and the copy themselves, and so don't need
    // this card.
    tween(copy)
        .scaleTo(2, 1)
        .ease(Ease::OutBack)
        .then([hub, card = storeItem->gameScreen] { hub->moveToClosestScene(true, card); })
        .scaleTo(0, 3)
        .ease(Ease::InBack)
        .then([&copy] { world().destroy(copy); });
}

}  // namespace Kelvaro
