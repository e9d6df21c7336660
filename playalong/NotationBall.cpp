/*
 * Switches the ball's object on or off, but only when a flag changes.
 */
#include "playalong/NotationBall.h"

namespace Kelvaro::Notation {

REGISTER(NotationBall);

void NotationBall::change(bool& flag, bool value) {
    if (std::exchange(flag, value) != value) object().setActive(visible_ && active_);
}

}  // namespace Kelvaro::Notation
