#pragma once

#include "notation/addons/NoteAddOn.h"

namespace Kelvaro::Notation {

/// A bar as long as its note lasts, in the colour of its pitch. A second one fills it while the note sounds.
class NoteLength final : public NoteAddOn {
public:
    Ref<engine::SpriteRenderer> spriteRenderer, subSpriteRenderer;
    bool usePlaybackLength = false;  // off again once the note is over
    float endPerc = 0;               // the share that has been played
    Vec3 fullSize{0};                // in the world

    void UpdatePosition();

    void onCreate() override;
    void onStart() override;
    void onLateFrame() override;
};

}  // namespace Kelvaro::Notation
