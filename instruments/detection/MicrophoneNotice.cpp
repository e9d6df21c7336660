#include "engine/animation/Tween.h"
#include "engine/scene/World.h"
#include "instruments/detection/SoundDetection.h"
#include "shared/Narrator.h"

using namespace engine;

namespace Kelvaro::SoundDetection {

/// Tells the child when the game can't hear. The game goes on: keys and drums still work, and the way
/// back is where it always is.
class MicrophoneNotice : public Component {
public:
    Ref<SoundDetection> detection;
    Ref<SceneObject> sign;
    Narrator::Clip speech;
    float shownSeconds = 4;  // 0: until it is tapped or a microphone is there

    void dismiss() {
        cancelCalls();
        tween(*sign).scaleTo(0, 0.2f).ease(Ease::InBack).then([sign = sign] { sign->setActive(false); });
    }

    void onFrame() override {
        const bool isDeaf = detection->lacksMicrophone();
        if (std::exchange(wasDeaf_, isDeaf) != isDeaf) isDeaf ? show() : dismiss();
    }

    FIELDS(detection, sign, speech, shownSeconds)
    OPERATIONS(dismiss)

private:
    void show() {
        sign->setActive(true);
        sign->transform.setLocalScale({0, 0, 1});
        tween(*sign).scaleTo(1, 0.35f).ease(Ease::OutBack);
        if (auto* narrator = world().find<Narrator>()) narrator->sayNext(speech);
        if (shownSeconds > 0) callLater(&MicrophoneNotice::dismiss, shownSeconds);
    }

    bool wasDeaf_ = false;
};

REGISTER(MicrophoneNotice);

}  // namespace Kelvaro::SoundDetection
