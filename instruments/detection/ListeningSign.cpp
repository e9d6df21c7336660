#include <algorithm>

#include "engine/scene/World.h"
#include "instruments/detection/SoundDetection.h"

using namespace engine;

namespace Kelvaro::SoundDetection {

/// Shows the child that it is being heard: a sign in its turn, with a ring that grows with its voice.
class ListeningSign : public Component {
public:
    Ref<SceneObject> sign, ring;

    void onFrame() override {
        if (!detection_) detection_ = world().find<SoundDetection>();
        const bool isHeard = detection_ && detection_->isListening();
        sign->setActive(isHeard);
        if (!isHeard) return;
        constexpr float quietest = -50, largest = 0.7f, shrinking = 1.5f;
        const float loudness = detection_->microphoneFeed->CurrentPitchRecord().EstimatedRawVolume;
        const float wanted = 1 + largest * (1 - std::clamp(loudness / quietest, 0.f, 1.f));
        size_ = std::max(wanted, size_ - shrinking * Time::delta);
        ring->transform.setLocalScale({size_, size_, 1});
    }

    FIELDS(sign, ring)

private:
    Ref<SoundDetection> detection_;
    float size_ = 1;
};

REGISTER(ListeningSign);

}  // namespace Kelvaro::SoundDetection
