#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// For buttons that play the sound of their object.
class playAudio : public engine::Component {
public:
    void playAudioFile() {
        auto* source = get<engine::AudioSource>();
        if (!source) return;
        source->play();
        source->playDelayed(1);
    }

    OPERATIONS(playAudioFile)
};
REGISTER(playAudio);

}  // namespace Kelvaro
