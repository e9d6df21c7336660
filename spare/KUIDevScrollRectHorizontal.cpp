#include <algorithm>
#include <cmath>
#include <deque>
#include <numeric>

#include "engine/core/Event.h"
#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

/// Scrolls sideways within its own box, and runs on in whole units, at the mean speed of a drag's end.
class KUIDevScrollRectHorizontal : public Component {
public:
    Ref<Box> content;  // with its left edge at x = 0
    int offsetsAveraged = 4;
    float decelration = 0.135f;  // the share of its speed that it loses in a frame
    float scrollSensitivity = 1;
    Event<> onValueChanged;

    void onPointerDown(PointerEvent& event) override {
        velocity_ = 0;
        offsets_.clear();
        lastX_ = pointerX(event);
    }
    void onDrag(PointerEvent& event) override {
        step(pointerX(event) - std::exchange(lastX_, pointerX(event)));
    }
    void onEndDrag(PointerEvent& event) override {
        onDrag(event);
        velocity_ = std::accumulate(offsets_.begin(), offsets_.end(), 0.f) / float(offsetsAveraged);
        offsets_.clear();
    }
    void onScroll(PointerEvent& event) override { step(event.wheel.x * scrollSensitivity); }

    void onLateFrame() override {
        velocity_ = std::trunc(velocity_ * (1 - decelration));
        const bool isResized = std::exchange(lastOverflow_, overflow()) != overflow();
        if (velocity_ != 0 || isResized) moveBy(velocity_);
    }

    FIELDS(content, offsetsAveraged, decelration, scrollSensitivity, onValueChanged)

private:
    float pointerX(const PointerEvent& event) const {
        return get<Box>()->toLocal(event.position, *event.camera).x;
    }
    float overflow() const { return std::max(content->area().size.x - get<Box>()->area().size.x, 0.f); }

    void step(float offset) {
        offsets_.push_back(offset);
        while (std::ssize(offsets_) > offsetsAveraged) offsets_.pop_front();
        moveBy(offset);
    }

    void moveBy(float offset) {
        content->position.x = std::clamp(content->position.x + offset, -overflow(), 0.f);
        onValueChanged();
    }

    std::deque<float> offsets_;  // the latest steps
    float lastX_ = 0, lastOverflow_ = 0;
    float velocity_ = 0;  // units a frame
};
REGISTER(KUIDevScrollRectHorizontal);

}  // namespace Kelvaro
