/*
 * Counts down frame by frame, while the narrator is silent, to an event that calls for the task
 * again.
 */
#include "shared/Reminder.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Focus.h"

namespace Kelvaro {

REGISTER(Reminder);

void Reminder::onFrame() {
    if (heedsTouches && engine::input().isTouching()) startAnew();
    if (!voice_) voice_ = engine::world().find<Narrator>();
    if (!voice_ || voice_->isSilent()) left_ -= engine::Time::delta;
    if (left_ > 0 || engine::focus().isCovered(object())) return;
    // The new wait begins before the event, so a listener's `startAnew` lasts. With a patience of
    // 20 the waits are 20, 40, 80 seconds.
    start(2 * wait_);
    onWaited();
}

}  // namespace Kelvaro
