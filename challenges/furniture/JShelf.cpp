/*
 * Slides the shelf and the star gauges to and from their places, and turns a challenge's pictures
 * into things to drag. layoutFor picks a layout by the number of items, fill deals the items to
 * its slots, and offer switches that layout on and brings the shelf in.
 */
#include "challenges/furniture/JShelf.h"

#include "challenges/furniture/MoveObject.h"
#include "challenges/steps/JDragObject.h"
#include "engine/core/Random.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JShelf);

namespace {
constexpr float shelfSeconds = 0.4f;
}

void JShelf::animateShelfOnScreen() { MoveObject(*get<Box>(), goToObject->position, shelfSeconds); }
void JShelf::animateShelfOffScreen() { MoveObject(*get<Box>(), startPosition, shelfSeconds); }
void JShelf::animateStarsOnScreen() { MoveObject(*starsGO, starsGOOnScreen->position, shelfSeconds); }
void JShelf::animateStarsOffScreen() { MoveObject(*starsGO, starsGoOffScreen->position, shelfSeconds); }

void JShelf::offer(SceneObject& layout) {
    // Compared by identity: a layout that isn't one of these five would leave them all hidden.
    for (const auto& each : {threeItems, fiveItems, formsShelf, wordbook, questionsYesNo})
        each->setActive(each == &layout);
    animateShelfOnScreen();
}

SceneObject& JShelf::layoutFor(const JChallenge& challenge) const {
    const auto count = std::ssize(challenge.toolbarItems) + std::ssize(challenge.toolbarItemsExtra);
    // If threeItems has three slots, two main and two extra items make 4, so fiveItems is taken.
    return count > threeItems->childCount() ? *fiveItems : *threeItems;
}

void JShelf::fill(SceneObject& layout, const JChallenge& challenge, bool isCounting) {
    JChallenge::Sprites items = challenge.toolbarItems;
    items.insert(items.end(), challenge.toolbarItemsExtra.begin(), challenge.toolbarItemsExtra.end());
    // Cut before the shuffle, so that extra items drop out first: four main and three extra items
    // on five slots leave all four main ones and one extra.
    items.resize(std::min(items.size(), layout.children().size()));
    Random::shuffle(items);
    for (int i = 0; i < layout.childCount(); ++i) {
        SceneObject& slot = *layout.child(i);
        slot.setActive(i < std::ssize(items));
        // A slot past the last item has no items[i] to read.
        if (!slot.isActive()) continue;
        // An item in both lists counts as main.
        const bool isMain = std::ranges::count(challenge.toolbarItems, items[i]) > 0;
        const bool isNumber = isCounting || items[i]->name().find("numbers") != std::string::npos;
        JDragObject& item = *slot.get<JDragObject>();
        slot.name = "item_" + items[i]->name();
        slot.get<Image>()->picture = item.originalSprite = items[i];
        item.jActionKind = isMain ? JActions::DragToolbarItem : JActions::DragToolbarItemExtra;
        item.jSecActionKind = isNumber ? JActions::Count : JActions::None;
        item.draggable = true;
    }
}

}  // namespace Kelvaro
