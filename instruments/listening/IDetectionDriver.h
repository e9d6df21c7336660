#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "instruments/listening/PitchRecord.h"

namespace Kelvaro {

class MicrophoneFeed;
namespace SoundDetection {
class SoundRecorder;
}

/// The component beside a `MicrophoneFeed` that makes a game's input of what is heard. It is called
/// on the main thread only: before each frame it gets the pitch records since the last one, in order.
class IDetectionDriver : public Pitch::IPitchProcessor {
public:
    engine::Ref<MicrophoneFeed> microphoneFeed;
    /// When there is one, the feed passes its samples on to it.
    std::shared_ptr<SoundDetection::SoundRecorder> rec;

protected:
    ~IDetectionDriver() = default;
};

}  // namespace Kelvaro
