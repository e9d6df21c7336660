#pragma once

#include "notation/addons/NoteAddOn.h"

namespace Kelvaro::Notation {

/// A see-through bar in the note's colour, from its head on for as long as it lasts.
class NoteHider final : public NoteAddOn {
public:
    Ref<engine::SpriteRenderer> spriteRenderer;

    void onCreate() override { spriteRenderer = &addBar(object()); }
    void onBeforeDraw() override;
};

}  // namespace Kelvaro::Notation
