#include "app/GameManagerScript.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Tells the child what to do, once in a run of the app.
class Greeting : public engine::Component {
public:
    engine::Ref<Narrator> voice;
    std::shared_ptr<engine::AudioClip> speech;
    engine::Event<> onSpoken;  // as it begins

    void onStart() override {
        const auto game = GameManagerScript::instance;
        if (game && !std::exchange(game->hasGreeted, true)) run(greet());
    }

    FIELDS(voice, speech, onSpoken)

private:
    engine::Routine greet() {
        co_await engine::seconds(0.6f);
        if (!voice->isSilent()) co_return;  // the child was quicker, and is being answered
        voice->say(speech);
        onSpoken();
    }
};
REGISTER(Greeting);

}  // namespace Kelvaro
