/*
 * Serves both ends of a drag: a tile in the pool carries its own word, while a slot in the bar
 * holds a tile through lastWord and shows that tile's word. A drop goes from letGo through the
 * manager to hold, which hides the tile; resetSlot is the way back and shows it again. Until
 * makeTile sets canDrag, an object behaves as a slot.
 */
#include "wordgames/sentences/SentenceGameSlot.h"

#include "engine/text/Characters.h"
#include "engine/ui/Box.h"
#include "engine/ui/LayoutGroup.h"
#include "shared/Speech.h"
#include "wordgames/behaviours/TweenDraggables.h"
#include "wordgames/content/GameplayObjects.h"
#include "wordgames/host/Furniture.h"
#include "wordgames/sentences/SentenceGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SentenceGameSlot);

void SentenceGameSlot::onCreate() { plainWidth_ = get<Box>()->size.x; }

// A tile

void SentenceGameSlot::makeTile(const std::string& itsWord) {
    canDrag = get<TweenDraggables>()->canDrag = true;
    object().name = textField->text = word = itsWord;
    get<Box>()->size.x = widthOf(word);
    object().parent()->add<Box>().size = get<Box>()->size;  // stays while the tile is away
}

float SentenceGameSlot::widthOf(const std::string& itsWord) const {
    // With a plain width of 100, a word of four characters is 100 * (1 + 0.5 * 4) = 300 wide.
    return plainWidth_ * (1 + 0.5f * float(charactersOf(itsWord).size()));
}

SceneObject* SentenceGameSlot::layer() const { return manager->dragLayer.get(); }

void SentenceGameSlot::follow(Vec3 point) {
    Carried::follow(point);
    // Once gone it doesn't come back during this drag, so a finger that leaves the slot and
    // returns drops the word there instead of tapping.
    if (tapArea_ && !tapArea_->contains(point)) tapArea_.reset();
}

void SentenceGameSlot::letGo(Vec3 point) {
    if (tapArea_) return;  // a tap that slipped, which takes the word out of the bar
    if (SentenceGameSlot* slot = manager->slotNear(point)) manager->checkDrag(*this, *slot);
}

// A slot

void SentenceGameSlot::makeSlot(int index) {
    slotIndex = index;
    object().add<LayoutItem>().grow = 1;
    showEmpty();
}

std::string SentenceGameSlot::ended(const std::string& text) const {
    const bool isLast = slotIndex + 1 == int(manager->currentWords.size());
    if (!isLast) return text;
    return (text.empty() ? "    " : text) + manager->endMark;
}

void SentenceGameSlot::showEmpty() {
    object().name = fmt::format("Empty Slot {0}", slotIndex);
    foregroundImage->color = emptyColor;
    word.clear();
    textField->text = ended(word);
    textField->color = Color::white();
    get<LayoutItem>()->size.x = plainWidth_;
}

void SentenceGameSlot::hold(SentenceGameSlot& tile) {
    // Has to come before lastWord is set, or the new tile would be shown again instead of the old
    // one. A hint outlasts this call and is overwritten below.
    resetSlot();
    lastWord = &tile;
    tile.object().hide();
    object().name = word = manager->asWrittenIn(*this, tile.word);
    textField->text = ended(word);
    textField->color = inkColor;
    get<LayoutItem>()->size.x = widthOf(word);
    foregroundImage->color = Color::white();
    get<TweenDraggables>()->PlayAnimation();
    get<TweenDraggables>()->PlaySound(get<TweenDraggables>()->onDropClip);
}

void SentenceGameSlot::resetSlot() {
    if (!lastWord) return;
    lastWord->object().show();
    popUp(*lastWord->body);
    lastWord = nullptr;
    showEmpty();
}

void SentenceGameSlot::showHint(const std::string& rightWord, Color color) {
    // Leaves lastWord null, so the word is shown without counting as placed.
    resetSlot();
    word = rightWord;
    textField->text = ended(word);
    get<LayoutItem>()->size.x = widthOf(word);
    textField->color = color;
    get<TweenDraggables>()->PlayAnimation();
}

// Either

void SentenceGameSlot::onPointerDown(PointerEvent&) {
    get<TweenDraggables>()->ClickTween();
    if (!word.empty() && manager->isRoundOpen()) manager->host->narrator->say(spokenWord(word));
}

void SentenceGameSlot::onClick(PointerEvent&) {
    if (manager->isRoundOpen()) resetSlot();
}

engine::Carried* SentenceGameSlot::taken() {
    SentenceGameSlot* tile = canDrag ? this : manager->isRoundOpen() ? lastWord.get() : nullptr;
    if (!tile) return nullptr;
    // Left over from an earlier tap, it would make letGo ignore a drag from the pool.
    tile->tapArea_.reset();
    if (!canDrag) {
        constexpr float slip = 40;  // canvas units
        tile->tapArea_ = get<Box>()->worldBounds();
        tile->tapArea_->extents += transform().vectorToWorld(Vec3(slip));
    }
    // Clears a slot's lastWord, so the tile had to be picked out above; on a tile it does nothing.
    resetSlot();
    return tile;
}

}  // namespace Kelvaro
