/*
 * Before each draw, stretches a half transparent bar over the bounds of the note's ticks, so it
 * follows changes of layout and colour.
 */
#include "notation/addons/NoteHider.h"

#include "notation/nodes/NoteBase.h"

namespace Kelvaro::Notation {

REGISTER(NoteHider);

void NoteHider::onBeforeDraw() {
    NoteBase* event = noteBase();
    if (!event) return;
    const Bounds span = event->FindNoteTicksBounds(*event);
    // The left edge, not the centre, because addBar puts the pivot at the bar's left middle.
    transform().setPosition({span.min().x, span.center.y, span.center.z});
    spriteRenderer->size =
        NotationHelper::CalculateSpriteRendererSizeFillingBounds(*spriteRenderer, span.size());
    spriteRenderer->color = event->getNoteColor().withAlpha(0.5f);
}

}  // namespace Kelvaro::Notation
