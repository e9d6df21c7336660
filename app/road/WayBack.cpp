#include <ranges>

#include "app/road/SceneHelper.h"
#include "engine/input/HitTest.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"

namespace Kelvaro {

/// Lets Escape press the button on its object. Of several that a finger could press it is the last one, which
/// lies on top.
class WayBack : public engine::Component {
public:
    void goToStartScreen() { object().getOrAdd<SceneHelper>().quitGameAndGoToGameSelection(); }

    void onFrame() override {
        if (!engine::focus().takeEscape()) return;
        for (WayBack* way : engine::world().findAll<WayBack>() | std::views::reverse)
            if (engine::isInReach(way->object())) return way->get<engine::Button>()->click();
    }

    OPERATIONS(goToStartScreen)
};
REGISTER(WayBack);

}  // namespace Kelvaro
