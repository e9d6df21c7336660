#include "app/GameManagerScript.h"
#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// Tells the child what to do, once in a run of the app.
class Greeting : public engine::Component {
public:
    engine::Ref<engine::AudioSource> voice;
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
        if (voice->isPlaying()) co_return;  // the child was quicker, and is being answered
        voice->clip = speech;
        voice->play();
        onSpoken();
    }
};
REGISTER(Greeting);

}  // namespace Kelvaro
