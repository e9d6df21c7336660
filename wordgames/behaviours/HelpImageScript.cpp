#include "engine/core/Time.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Hides its object a while after each time that it is shown.
class HelpImageScript : public engine::Component {
public:
    float helpLengthTimer = 3;  // seconds

    void onEnable() override { shownFor_ = 0; }
    void onFixedStep() override {
        shownFor_ += engine::Time::fixedDelta;
        if (shownFor_ > helpLengthTimer) object().hide();
    }

    FIELDS(helpLengthTimer)

private:
    float shownFor_ = 0;
};
REGISTER(HelpImageScript);

}  // namespace Kelvaro
