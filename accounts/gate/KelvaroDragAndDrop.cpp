/*
 * Drags an item about and, on release, gives it back the place and the sibling order it had at
 * creation.
 */
#include "engine/animation/Tween.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// A number of the parental gate. It follows the finger and springs back, right or wrong.
class KelvaroDragAndDrop : public engine::Component {
public:
    void onCreate() override {
        // Taken at creation, not when a drag begins: an item caught halfway back would otherwise
        // take that spot for its home.
        initialPos = get<engine::Box>()->position;
        initialSiblingIndex = object().siblingIndex();
    }
    void onBeginDrag(engine::PointerEvent&) override {
        // A return still running would pull against the finger.
        wayBack_.stop();
        object().setSiblingIndex(object().parent()->childCount() - 1);
    }
    void onDrag(engine::PointerEvent& event) override { transform().setPosition(event.pointOn(transform())); }
    void onEndDrag(engine::PointerEvent&) override {
        object().setSiblingIndex(initialSiblingIndex);
        wayBack_ = engine::tween(*this).moveToAnchored(initialPos, 0.25f).ease(engine::Ease::OutBack);
    }

private:
    engine::Vec2 initialPos{0};
    int initialSiblingIndex = 0;
    engine::Tween wayBack_;
};
REGISTER(KelvaroDragAndDrop);

}  // namespace Kelvaro
