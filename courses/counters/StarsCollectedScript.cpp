#include "engine/core/Time.h"
#include "engine/text/Label.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// Keeps the label of its object at all the stars that the player in use has won.
class StarsCollectedScript : public engine::Component {
public:
    bool lateUpdate = false;  // looks less often, after the first time

    void onStart() override { updateStarText(); }
    void onFixedStep() override { updateStarText(); }

    FIELDS(lateUpdate)

private:
    void updateStarText() {
        const double interval = lateUpdate && firstUpdate ? 2.5 : 0.5;  // seconds
        if (engine::Time::now <= timer + interval) return;
        timer = engine::Time::now;
        firstUpdate = true;
        const auto user = UserManagerScript::instance;
        if (auto* label = get<engine::Label>())
            label->text = user ? std::to_string(user->pdata().GetTotalStars()) : "10";
    }

    double timer = 0;  // when it looked last
    bool firstUpdate = false;
};
REGISTER(StarsCollectedScript);

}  // namespace Kelvaro
