/*
 * Keeps the game times of the latest two fixed steps in a pair of slots that swap roles, and turns
 * them into the shared `Factor` whenever a frame asks. The first instance stays; a later one
 * destroys itself before touching `Factor`.
 */
#include "spare/InterpolationFactorController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace Kelvaro::SharedUtil {

using engine::Time;

REGISTER(InterpolationFactorController);

void InterpolationFactorController::onCreate() {
    if (Instance) {
        engine::logWarning("The '{0}' is a singleton!", classInfo().name);
        engine::world().destroy(*this);
        return;
    }
    Instance = this;
    Factor = 1;
    engine::world().keep(object());
}

void InterpolationFactorController::onStart() {
    _lastFixedUpdates.fill(Time::fixedNow);
    _lastIndex = 0;
}

void InterpolationFactorController::onFixedStep() {
    _lastIndex = 1 - _lastIndex;
    _lastFixedUpdates[_lastIndex] = Time::fixedNow;
}

void InterpolationFactorController::updateFactor() {
    const double newest = _lastFixedUpdates[_lastIndex], older = _lastFixedUpdates[1 - _lastIndex];
    // Steps at 1.00 and 1.02 with the frame at 1.03 give 0.5. Equal times, as after onStart, would
    // divide by zero.
    Factor = newest == older ? 1 : float((Time::now - newest) / (newest - older));
}

}  // namespace Kelvaro::SharedUtil
