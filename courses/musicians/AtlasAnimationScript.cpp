/*
 * Steps through a sorted copy of the pictures by a timer, round and round, to and fro, or for a
 * single pass. Each frame asks isDue, then moves frameNr, and showFrame restarts the timer.
 * Subclasses only put the picture on a sprite or an image.
 */
#include "courses/musicians/AtlasAnimationScript.h"

#include <algorithm>

#include "courses/musicians/CharacterScript.h"
#include "engine/core/Time.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace Kelvaro {

REGISTER(AtlasAnimationScript);
REGISTER(AtlasCanvasScript);

void AtlasAnimation::updateSpriteAtlas() {
    arrayOfSprites = spriteAtlas;
    // Null entries must go before the sort, which reads the path through each pointer.
    std::erase(arrayOfSprites, nullptr);
    std::ranges::sort(arrayOfSprites, {}, &Picture::path);
    frameNr = 0;
    playingBackward = false;
    if (!arrayOfSprites.empty()) showFrame();
}

void AtlasAnimation::onFrame() {
    // A plain single pass starts over from the first picture. One that goes to and fro keeps its
    // place, so that the next can run back from the last picture.
    if (oneShotAnimation && !playAnimationBackwardAfterEachPass) frameNr = 0;
    if (!isDue()) return;
    const int count = int(arrayOfSprites.size());
    frameNr += playingBackward ? -1 : 1;
    if (frameNr >= count) {
        playingBackward = playAnimationBackwardAfterEachPass;
        // The last picture isn't repeated at the turn: four of them run 0 1 2 3 2 1 0.
        frameNr = playingBackward ? count - 2 : 0;
    }
    if (frameNr == 0) playingBackward = false;
    // The request is only needed to leave an end picture; between the ends isDue lets the pass run
    // on without it.
    oneShotAnimation = false;
    showFrame();
}

bool AtlasAnimation::isDue() const {
    const int last = int(arrayOfSprites.size()) - 1;
    // With fewer than two pictures there is nothing to turn, and count - 2 can't fall below 0.
    if (last < 1) return false;
    if ((frameNr == 0 || frameNr == last) && !loopAnimation && !oneShotAnimation) return false;
    // With 0.03 and a sleep of 2, the first picture stays for more than 2.03 seconds, the others
    // for more than 0.03.
    return Time::now - timeLastFrame > timeBetweenFrames + (frameNr == 0 ? sleepBetweenAnimationTimer : 0);
}

void AtlasAnimation::showFrame() {
    show(arrayOfSprites.at(std::size_t(frameNr)));
    timeLastFrame = Time::now;
}

void AtlasAnimationScript::onStart() {
    const auto* character = object().getAbove<CharacterScript>();
    // This ends the leafing, but the first picture is still shown by the call below.
    if (character && character->isHiddenCharacter()) setEnabled(false);
    updateSpriteAtlas();
}

void AtlasAnimationScript::show(const std::shared_ptr<Picture>& picture) {
    if (auto* sprite = get<SpriteRenderer>()) sprite->picture = picture;
}

void AtlasCanvasScript::show(const std::shared_ptr<Picture>& picture) {
    if (auto* image = get<Image>()) image->picture = picture;
}

}  // namespace Kelvaro
