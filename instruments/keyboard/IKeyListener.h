#pragma once

namespace Kelvaro {

/// Whoever presses a keyboard's keys for what the microphone hears.
class IKeyListener {
public:
    virtual void StopRecording() = 0;

protected:
    ~IKeyListener() = default;
};

}  // namespace Kelvaro
