#include "engine/core/Random.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows one of its object's hidden children, by chance.
class ShowRandomObjectOnStart : public engine::Component {
public:
    void onCreate() override {
        if (const int count = object().childCount())
            object().child(engine::Random::whole(0, count - 1))->show();
    }
};
REGISTER(ShowRandomObjectOnStart);

}  // namespace Kelvaro
