#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Goes from another size to its own, again and again.
class ScaleScript : public engine::Component {
public:
    float endScale = 1;  // where it comes from, on the chosen axes; 1 on the others
    bool scaleX = false, scaleY = false, scaleZ = false;
    float duration = 1, delayTime = 0;  // seconds

    void onStart() override {
        const engine::Vec3 from(scaleX ? endScale : 1, scaleY ? endScale : 1, scaleZ ? endScale : 1);
        engine::tween(*this)
            .delay(delayTime)
            .value(from, transform().localScale(), duration,
                   [this](engine::Vec3 scale) { transform().setLocalScale(scale); })
            .forever();
    }

    FIELDS(endScale, scaleX, scaleY, scaleZ, duration, delayTime)
};
REGISTER(ScaleScript);

}  // namespace Kelvaro
