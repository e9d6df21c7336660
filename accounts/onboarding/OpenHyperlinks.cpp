#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "engine/graphics/Camera.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// Leads from the links in the label beside it, through the gate of the first-run screens.
class OpenHyperlinks : public engine::Component {
public:
    void onClick(engine::PointerEvent& event) override {
        auto& label = *get<engine::Label>();
        const int link = label.linkAt(label.box().toLocal(event.position, *event.camera));
        auto* manager = engine::world().find<OnboardingQuorvanManager>();
        if (link >= 0 && manager) manager->openLink(label.layout().links()[link].id);
    }
};
REGISTER(OpenHyperlinks);

}  // namespace Kelvaro
