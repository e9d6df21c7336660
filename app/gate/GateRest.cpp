/*
 * Counts wrong answers in a row and sets the time at which the resulting rest ends.
 */
#include "app/gate/GateRest.h"

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(GateRest);

GateRest* GateRest::find() { return engine::world().find<GateRest>(); }

void GateRest::count(bool isRight) {
    constexpr int most = 3;
    constexpr double length = 60;  // seconds
    wrongInARow_ = isRight ? 0 : wrongInARow_ + 1;
    if (wrongInARow_ < most) return;
    // Counting begins afresh, so the next rest again takes three mistakes.
    wrongInARow_ = 0;
    end_ = engine::Time::realNow + length;
}

}  // namespace Kelvaro
