#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "shared/FirstSight.h"

namespace Kelvaro {

/// For a window that opens by itself: a tap in its first moment was meant for what it covers, so that answers
/// nothing yet.
class OpensUnasked : public engine::Component {
public:
    void onEnable() override {
        cancelCalls();
        get<engine::CanvasGroup>()->interactable = false;
        callLater(&OpensUnasked::letAnswer, FirstSight::length);
    }

private:
    void letAnswer() { get<engine::CanvasGroup>()->interactable = true; }
};
REGISTER(OpensUnasked);

}  // namespace Kelvaro
