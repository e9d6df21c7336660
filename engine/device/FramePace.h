#pragma once

namespace engine {

/// Keeps the loop at the device's target frame rate without keeping a processor busy.
class FramePace {
public:
    FramePace();

    /// By the computer's clock, since this was asked last.
    double secondsSinceLast();
    /// Once the picture has been shown. Where the screen holds the loop back, nothing is left to wait for.
    void wait();

private:
    void syncWithScreen(int frameRate);

    double last_;
    int syncedFor_ = 0;  // frame rate
};

}  // namespace engine
