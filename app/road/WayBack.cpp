#include <ranges>

#include "app/GameManagerScript.h"
#include "app/road/SceneHelper.h"
#include "engine/core/Time.h"
#include "engine/input/HitTest.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"

namespace Kelvaro {

/// Lets Escape press the button on its object. Of several that a finger could press it is the last one, which
/// lies on top. As all have the same place, the second half of a double tap isn't for the next one.
class WayBack : public engine::Component {
public:
    void onCreate() override {
        get<engine::Button>()->onPress.connect(*this, [] {
            if (const auto& game = GameManagerScript::instance)
                game->wayBackPressedAt = engine::Time::realNow;
        });
    }
    void onEnable() override {
        constexpr double doubleTap = 0.5;  // seconds
        const auto& game = GameManagerScript::instance;
        auto& button = *get<engine::Button>();
        const double left = game ? game->wayBackPressedAt + doubleTap - engine::Time::realNow : 0;
        if (left <= 0 || !button.interactable) return;
        isHeld_ = true;
        button.interactable = false;
        callLater(&WayBack::letGo, float(left));
    }
    void onDisable() override { letGo(); }

    void goToStartScreen() { object().getOrAdd<SceneHelper>().quitGameAndGoToGameSelection(); }

    void onFrame() override {
        if (!engine::focus().takeEscape()) return;
        for (WayBack* way : engine::world().findAll<WayBack>() | std::views::reverse)
            if (engine::isInReach(way->object())) return way->get<engine::Button>()->click();
    }

    OPERATIONS(goToStartScreen)

private:
    void letGo() {
        if (std::exchange(isHeld_, false)) get<engine::Button>()->interactable = true;
    }

    bool isHeld_ = false;
};
REGISTER(WayBack);

}  // namespace Kelvaro
