#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

/// For a window that opens by itself: a tap in its first moment was meant for what it covers, so that answers
/// nothing yet.
class OpensUnasked : public engine::Component {
public:
    void onEnable() override {
        constexpr float toSeeIt = 0.8f;  // seconds
        cancelCalls();
        get<engine::CanvasGroup>()->interactable = false;
        callLater(&OpensUnasked::letAnswer, toSeeIt);
    }

private:
    void letAnswer() { get<engine::CanvasGroup>()->interactable = true; }
};
REGISTER(OpensUnasked);

}  // namespace Kelvaro
