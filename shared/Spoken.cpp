#include "engine/scene/World.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Something that says its name, through the narrator of the screen: "onPress": "Spoken.say".
class Spoken : public engine::Component {
public:
    Narrator::Clip speech;
    bool isSaidWhenShown = false;  // the narrator has to come before it in the scene

    void onEnable() override {
        if (isSaidWhenShown) say();
    }
    /// What is said of something that was shown ends as that goes.
    void onDisable() override {
        auto* voice = isSaidWhenShown ? engine::world().find<Narrator>() : nullptr;
        if (voice && voice->isSaying(speech)) voice->hush();
    }
    void say() {
        if (auto* voice = engine::world().find<Narrator>()) voice->say(speech);
    }

    FIELDS(speech, isSaidWhenShown)
    OPERATIONS(say)
};
REGISTER(Spoken);

}  // namespace Kelvaro
