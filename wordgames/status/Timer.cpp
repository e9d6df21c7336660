/*
 * Moves a clock on frame by frame, either down to a time-out or upward without an end, and keeps
 * the bar and its colour in step; timeOut halts both directions.
 */
#include "wordgames/status/Timer.h"

#include "engine/core/Time.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Timer);

void Timer::startNewTimer(float newCountDownTime) {
    unsetTimeOut();
    totaltimer = currentTimer = newCountDownTime;
}

void Timer::unsetTimeOut() {
    paint(normalColor);
    timeOut = false;
}

void Timer::onStart() {
    if (!countUp) return;
    totaltimer = currentTimer = 0;
    if (timerImage) timerImage->setEnabled(false);
}

void Timer::onFrame() {
    if (totaltimer == untimed || timeOut) return;
    if (countUp) {
        currentTimer += Time::delta;
        return;
    }
    currentTimer -= Time::delta;
    // After startNewTimer(0) currentTimer isn't above 0, so nothing is divided by that total, and
    // the time is up on the first frame.
    if (timerImage) timerImage->fillAmount = currentTimer > 0 ? currentTimer / totaltimer : 0;
    if (currentTimer <= 0) {
        stopTimer();
        setTimeOut();
    }
}

void Timer::paint(Color color) {
    if (timerImage) timerImage->color = color;
}

}  // namespace Kelvaro
