
#include "engine/ui/Graphic.h"

namespace Kelvaro {

using namespace engine;

/// Gives the graphic on its object the colour of another; black without one.
class UseSameColor : public Component {
public:
    Ref<Graphic> referenceImage;

    void onCreate() override {
        get<Graphic>()->color = referenceImage ? referenceImage->color : Color{0, 0, 0, 1};
    }

    FIELDS(referenceImage)
};
REGISTER(UseSameColor);

}  // namespace Kelvaro
