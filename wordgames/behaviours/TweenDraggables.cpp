/*
 * Answers drag events with clips, and the start of a drag also with the inherited squash.
 * `canDrag` gates all four handlers; none of them moves the object.
 */
#include "wordgames/behaviours/TweenDraggables.h"

namespace Kelvaro {

using engine::PointerEvent;

REGISTER(TweenDraggables);

void TweenDraggables::onBeginDrag(PointerEvent&) {
    if (!canDrag) return;
    PlayAnimation();
    PlaySound(onBeginDragClip);
}

void TweenDraggables::onDrag(PointerEvent&) {
    if (canDrag && !onlyPlayOnBeginDrag) PlaySound(onDragClip);
}

void TweenDraggables::onDrop(PointerEvent&) {
    if (canDrag) PlaySound(onDropClip);
}

void TweenDraggables::onEndDrag(PointerEvent&) {
    if (canDrag) PlaySound(onEndDragClip);
}

}  // namespace Kelvaro
