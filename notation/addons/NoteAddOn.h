#pragma once

#include "engine/graphics/SpriteRenderer.h"
#include "notation/Measuring.h"

namespace Kelvaro::Notation {

class Note;
class NoteBase;

/// Something that a note or a rest shows beside its glyphs, on a child object. The note makes and removes it.
class NoteAddOn : public engine::Component, public INoNoteBounds {
public:
    NoteBase* noteBase() const;
    /// None on a rest.
    Note* note() const;

protected:
    INotationView* controller() const;
    /// A bar with round ends, to be given any size, that grows to the right of the object's place.
    static engine::SpriteRenderer& addBar(SceneObject& holder);
};

}  // namespace Kelvaro::Notation
