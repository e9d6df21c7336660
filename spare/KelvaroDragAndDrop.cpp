#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

namespace WordGames {

/// Follows the finger, and is back in its place when it is let go. What it was dropped on has heard of it
/// by then.
class KelvaroDragAndDrop : public engine::Component {
public:
    void onBeginDrag(engine::PointerEvent&) override { initialPos_ = transform().position(); }
    void onDrag(engine::PointerEvent& event) override { transform().setPosition(event.pointOn(transform())); }
    void onEndDrag(engine::PointerEvent&) override { transform().setPosition(initialPos_); }

private:
    engine::Vec3 initialPos_{0};
};

}  // namespace WordGames

/// Its name in scene files, which know no namespaces.
using WordGameDragAndDrop = WordGames::KelvaroDragAndDrop;
REGISTER(WordGameDragAndDrop);

}  // namespace Kelvaro
