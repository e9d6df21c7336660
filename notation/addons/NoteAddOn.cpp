/*
 * Gives add-ons their way up to the note, the rest and the controller, looked up anew on each
 * call, and a common bar to draw with.
 */
#include "notation/addons/NoteAddOn.h"

#include "notation/nodes/Note.h"

namespace Kelvaro::Notation {

NoteBase* NoteAddOn::noteBase() const { return object().getAbove<NoteBase>(); }
Note* NoteAddOn::note() const { return object().getAbove<Note>(); }
INotationView* NoteAddOn::controller() const {
    return noteBase() ? noteBase()->notationController() : nullptr;
}

engine::SpriteRenderer& NoteAddOn::addBar(SceneObject& holder) {
    auto& bar = holder.add<engine::SpriteRenderer>();
    bar.picture = engine::Picture::load("pictures/notation/bar.svg");
    bar.drawMode = engine::SpriteRenderer::DrawMode::Sliced;
    bar.pixelsPerUnit = 260;
    // The pivot at the left middle makes a change of width move only the right end. With no size
    // yet, nothing shows until the owner sets one.
    bar.pivot = {0, 0.5f};
    bar.size = Vec2(0);
    return bar;
}

}  // namespace Kelvaro::Notation
