#pragma once

#include "engine/ui/Image.h"

namespace Kelvaro {

/// Counts seconds down, or up. With an image it shows as a bar that runs empty.
class Timer : public engine::Component {
public:
    /// In place of a number of seconds: there is all the time in the world.
    static constexpr int untimed = -1;

    bool countUp = false;
    engine::Ref<engine::Image> timerImage;  // or none
    engine::Color timeOutColor;
    float totaltimer = 20, currentTimer = 20;  // seconds
    bool timeOut = false;                      // it stands still

    void startNewTimer(float newCountDownTime);
    void stopTimer() { timeOut = true; }
    /// Only the look of it; the counting goes on.
    void setTimeOut() { paint(timeOutColor); }
    void unsetTimeOut();

    void onStart() override;
    void onFrame() override;

    FIELDS(countUp, timerImage, timeOutColor, totaltimer, currentTimer)

private:
    static inline const engine::Color normalColor = engine::Color::white();

    void paint(engine::Color color);
};

}  // namespace Kelvaro
