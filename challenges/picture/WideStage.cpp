#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

/// Where the screen is wider than the picture's paper, the picture grows until it fills it.
class WideStage : public Component {
public:
    float paperWidth = 2400;

    void onFrame() override {
        const float width = object().parent()->get<Box>()->area().size.x;
        transform().setLocalScale(Vec3(std::max(width / paperWidth, 1.f)));
    }

    FIELDS(paperWidth)
};
REGISTER(WideStage);

}  // namespace Kelvaro
