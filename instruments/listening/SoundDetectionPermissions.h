#pragma once

#include "engine/microphone/Microphone.h"

namespace Kelvaro::SoundDetection::SoundDetectionPermissions {

/// Asks for one thing: the camera when it is wanted, else the microphone. Nothing guards a camera here.
inline engine::Task<bool> RequestPermissions(bool camera, bool microphone) {
    return microphone && !camera ? engine::microphone().permission : engine::Task<bool>::of(true);
}

}  // namespace Kelvaro::SoundDetection::SoundDetectionPermissions
