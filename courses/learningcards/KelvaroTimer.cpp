/*
 * Starting builds a fresh row of ticks across the box, and the frames then colour them in step
 * with the elapsed share of the time, until the event is raised.
 */
#include "courses/learningcards/KelvaroTimer.h"

#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroTimer);

void KelvaroTimer::startCountDownTimer(float timerLength) {
    for (const auto& tick : std::exchange(tObjects, {})) world().destroy(tick->object());
    const Vec2 size = get<Box>()->size * Vec2(1.f / float(tObjectsCount), 0.75f);
    for (int i = 0; i < tObjectsCount; ++i) {
        SceneObject& tick = tObjectPrefab->make(&object());
        tick.get<Box>()->size = size;
        // Centres the row: ten ticks of width 50 run from -225 to 225.
        tick.get<Box>()->position = {size.x * (float(i) - float(tObjectsCount - 1) / 2), 0};
        tObjects.push_back(tick.get<RoundedBox>());
    }
    tTime = 0;
    tEndTime = timerLength;
    countedObjects = 0;
    timerStarted = true;
}

void KelvaroTimer::onFrame() {
    if (!timerStarted) return;
    tTime += Time::delta;
    // Of ten ticks in ten seconds, tick 3 is filled once three seconds have passed.
    if (countedObjects < tObjectsCount && float(countedObjects) * tEndTime < tTime * float(tObjectsCount))
        tObjects[countedObjects++]->color = objectCountedColor;
    if (countedObjects < tObjectsCount)
        tObjects[countedObjects]->color.a = int(tTime / blinkTimerLength) % 2 ? 0.5f : 1;
    if (tTime < tEndTime) return;
    // Cleared before the event, so a listener may start the timer again.
    timerStarted = false;
    OnTimerFinished();
}

}  // namespace Kelvaro
