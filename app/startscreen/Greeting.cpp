#include "app/GameManagerScript.h"
#include "engine/ui/Focus.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Tells the child what to do, once in a run of the app.
class Greeting : public engine::Component {
public:
    engine::Ref<Narrator> voice;
    std::shared_ptr<engine::AudioClip> speech;
    engine::Event<> onSpoken;  // as it begins

    void onStart() override {
        if (GameManagerScript::instance) run(greet());
    }

    FIELDS(voice, speech, onSpoken)

private:
    engine::Routine greet() {
        // Who is playing is asked first, and picking somebody opens this screen anew.
        co_await engine::until([this] { return !engine::focus().isCovered(object()); });
        if (std::exchange(GameManagerScript::instance->hasGreeted, true)) co_return;
        co_await engine::seconds(0.6f);
        if (!voice->isSilent()) co_return;  // the child was quicker, and is being answered
        voice->say(speech);
        onSpoken();
    }
};
REGISTER(Greeting);

}  // namespace Kelvaro
