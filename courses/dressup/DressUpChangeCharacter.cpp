
#include "courses/dressup/DressUpPopoverManager.h"

namespace Kelvaro {

using namespace engine;

/// An arrow beside the mascot of the popover that it lies in.
class DressUpChangeCharacter : public Component {
public:
    void changeCharacter(int direction) {
        object().getAbove<DressUpPopoverManager>()->changeCharacter(direction);
    }

    OPERATIONS(changeCharacter)
};
REGISTER(DressUpChangeCharacter);

}  // namespace Kelvaro
