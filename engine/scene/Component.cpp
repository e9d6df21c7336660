/*
 * Passes a component's requests on to the world, which keeps routines and delayed calls under the
 * component that asked, so that they can be cancelled by owner.
 */
#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/scene/World.h"

namespace engine {

Component::~Component() = default;

Transform& Component::transform() const { return object_->transform; }

void Component::setEnabled(bool enabled) {
    // Setting the same value again doesn't reach the world, so nothing is enabled or disabled
    // twice.
    if (isEnabled_ == enabled) return;
    isEnabled_ = enabled;
    if (enabled)
        world().enable(*this);
    else
        world().disable(*this);
}

RoutineHandle Component::run(Routine routine) {
    if (!object_->isActiveInTree()) {
        logWarning("{0} starts no routine, since {1} is switched off", classInfo().name, object_->path());
        // The empty handle tests as false. The routine is destroyed without having run a line,
        // since it starts out suspended.
        return {};
    }
    return world().routines.start(*this, std::move(routine));
}

void Component::stop(RoutineHandle routine) { world().routines.stop(routine); }
void Component::stopRoutines() { world().routines.stopAll(*this); }

void Component::callAfter(float seconds, std::function<void()> call) {
    world().calls.add(*this, seconds, std::move(call));
}

void Component::cancelCalls() { world().calls.cancel(*this); }

}  // namespace engine
