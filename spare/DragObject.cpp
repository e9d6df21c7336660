#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"

namespace Kelvaro {

/// Lets an object of the world be moved by the spot where it was taken, but not while a second finger is
/// down.
class DragObject : public engine::Component {
public:
    void onBeginDrag(engine::PointerEvent& event) override {
        offset_ = transform().position() - pointUnder(event);
    }
    void onDrag(engine::PointerEvent& event) override {
        if (engine::input().touchCount() < 2) transform().setPosition(pointUnder(event) + offset_);
    }

private:
    engine::Vec3 pointUnder(const engine::PointerEvent& event) const {
        return event.camera->toWorld(event.position, transform().position().z);
    }

    engine::Vec3 offset_{0};
};
REGISTER(DragObject);

}  // namespace Kelvaro
