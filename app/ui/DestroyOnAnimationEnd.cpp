#include "engine/scene/World.h"

namespace Kelvaro {

/// For the last event of an animation.
class DestroyOnAnimationEnd : public engine::Component {
public:
    void DestroySelf() { engine::world().destroy(object()); }

    OPERATIONS(DestroySelf)
};
REGISTER(DestroyOnAnimationEnd);

}  // namespace Kelvaro
