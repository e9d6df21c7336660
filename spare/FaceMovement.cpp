#include "engine/animation/Animator.h"
#include "engine/input/Input.h"

namespace Kelvaro {

/// Shapes a mouth by the keyboard: each of ten keys tells its animator the numbers "X" and "Y".
class FaceMovement : public engine::Component {
public:
    engine::Ref<engine::Animator> mouthAnimator;

    void onFrame() override {
        static constexpr struct {
            const char* key;
            float x, y;
        } shapes[] = {{"a", 1, 1}, {"s", -1, 1}, {"d", -1, -1}, {"f", 1, -1}, {"g", 0.5f, 1},
                      {"z", 0, 1}, {"x", 1, 0},  {"c", 0, -1},  {"v", -1, 0}, {"q", 0, 0}};
        for (const auto& shape : shapes) {
            if (!engine::input().wasKeyPressed(shape.key)) continue;
            mouthAnimator->setNumber("X", shape.x);
            mouthAnimator->setNumber("Y", shape.y);
            return;
        }
    }

    FIELDS(mouthAnimator)
};
REGISTER(FaceMovement);

}  // namespace Kelvaro
