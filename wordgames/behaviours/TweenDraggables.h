#pragma once

#include "wordgames/behaviours/TweenOnlyClick.h"

namespace Kelvaro {

/// The same for a thing that is also dragged. Moving it is another component's work.
class TweenDraggables : public TweenOnlyClick {
public:
    std::shared_ptr<engine::AudioClip> onBeginDragClip, onDragClip, onEndDragClip;
    std::shared_ptr<engine::AudioClip> onDropClip;  // something else is let go on it
    bool canDrag = false;                           // off: drags neither move nor sound
    bool onlyPlayOnBeginDrag = false;

    void onBeginDrag(engine::PointerEvent&) override;
    void onDrag(engine::PointerEvent&) override;
    void onDrop(engine::PointerEvent&) override;
    void onEndDrag(engine::PointerEvent&) override;

    MORE_FIELDS(TweenOnlyClick, onBeginDragClip, onDragClip, onEndDragClip, onDropClip, canDrag,
                onlyPlayOnBeginDrag)
};

}  // namespace Kelvaro
