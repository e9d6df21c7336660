#include <cmath>

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

using namespace engine;

/// Brings the audio source beside it to another volume step by step, whenever it is switched on.
class MusicManagement : public Component {
public:
    float volumeToChangeTo = 1;
    float step = 0.05f;  // of the volume, and seconds between two

    void onEnable() override {
        if (auto* audioSource = get<AudioSource>()) run(ramp(audioSource));
    }
    void onDisable() override { stopRoutines(); }

    FIELDS(volumeToChangeTo, step)

private:
    Routine ramp(Ref<AudioSource> source) {
        while (step > 0 && std::abs(volumeToChangeTo - source->volume) >= step) {
            source->volume += std::copysign(step, volumeToChangeTo - source->volume);
            co_await seconds(step);
        }
        source->volume = volumeToChangeTo;
    }
};
REGISTER(MusicManagement);

}  // namespace Kelvaro
