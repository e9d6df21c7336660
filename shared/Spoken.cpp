#include "engine/scene/World.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Something that says its name, through the narrator of the screen: "onPress": "Spoken.say".
class Spoken : public engine::Component {
public:
    Narrator::Clip speech;

    void say() {
        if (auto* voice = engine::world().find<Narrator>()) voice->say(speech);
    }

    FIELDS(speech)
    OPERATIONS(say)
};
REGISTER(Spoken);

}  // namespace Kelvaro
