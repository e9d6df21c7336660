#include <cmath>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// An arm that reaches from where it stands to a hand, wherever that goes. It is drawn pointing right.
class StretchyArm : public engine::Component {
public:
    engine::Ref<engine::SceneObject> hand;
    float length = 1;  // as it is drawn

    void onLateFrame() override {
        const engine::Vec2 way =
            object().parent()->transform.toLocal(hand->transform.position()) - transform().localPosition();
        transform().setLocalAngle(glm::degrees(std::atan2(way.y, way.x)));
        transform().setLocalScale({std::max(glm::length(way) / length, 0.05f), 1, 1});
    }

    FIELDS(hand, length)
};

REGISTER(StretchyArm);

}  // namespace Kelvaro
