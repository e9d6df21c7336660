#include "engine/scene/Component.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Pressed, a button goes half the way down to its shadow.
class shadowButtonPressEffect : public engine::Component {
public:
    void press() {
        auto* shadow = get<engine::Shadow>();
        if (!isActiveAndEnabled() || !shadow) return;
        transform().setLocalPosition(place_ + engine::Vec3(shadow->offset * 0.5f, 0));
        shadow->setEnabled(false);
    }
    void release() {
        transform().setLocalPosition(place_);
        if (auto* shadow = get<engine::Shadow>()) shadow->setEnabled(true);
    }

    void onStart() override { place_ = transform().localPosition(); }

    OPERATIONS(press, release)

private:
    engine::Vec3 place_{0};  // when nobody presses it
};
REGISTER(shadowButtonPressEffect);

}  // namespace Kelvaro
