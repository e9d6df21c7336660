#pragma once

#include <span>

#include "engine/core/DateTime.h"

namespace engine {

/// Whoever listens. It stops the microphone before it goes.
class MicrophoneReceiver {
public:
    /// On the capture thread, one buffer at a time: nothing here may wait, lock, allocate or touch
    /// the microphone. Samples lie between -1 and 1, the channels of one moment side by side;
    /// `timestamp` is when the last of them was heard.
    virtual void onSampleBuffer(std::span<const float> samples, DateTime timestamp) = 0;
    /// On the main thread, before each frame: the moment to take what the capture thread has queued.
    virtual void onHandOver() {}

protected:
    ~MicrophoneReceiver() = default;
};

}  // namespace engine
