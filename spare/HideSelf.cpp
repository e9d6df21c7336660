#include "engine/scene/Component.h"

namespace Kelvaro {

/// For buttons that close what they are on.
class HideSelf : public engine::Component {
public:
    void hideSelf() { object().hide(); }
    void hideUnhidParent() {
        if (engine::SceneObject* parent = object().parent()) parent->hide();
    }

    OPERATIONS(hideSelf, hideUnhidParent)
};
REGISTER(HideSelf);

}  // namespace Kelvaro
