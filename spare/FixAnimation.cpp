#include "engine/animation/Animator.h"

namespace Kelvaro {

/// Lets the animator of its object go on where it was after the object has been hidden. Switching off this
/// component alone takes the animator back to its state "Base Layer".
class FixAnimation : public engine::Component {
public:
    void onStart() override { get<engine::Animator>()->keepsState = true; }
    void onDisable() override {
        auto* animator = get<engine::Animator>();
        if (animator && object().isActiveInTree() && animator->isEnabled() && animator->has("Base Layer"))
            animator->playFromStart("Base Layer");
    }
};
REGISTER(FixAnimation);

}  // namespace Kelvaro
