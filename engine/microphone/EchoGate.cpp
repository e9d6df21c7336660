#include "engine/microphone/EchoGate.h"

#include <cmath>

namespace engine {

bool EchoGate::passes(const Powers& block) {
    heard_ = std::lerp(heard_, block.heard, 0.2f);
    left_ = std::lerp(left_, block.left, 0.2f);
    return left_ > 0.1f * heard_;
}

}  // namespace engine
