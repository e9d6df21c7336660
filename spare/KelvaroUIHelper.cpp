#include "engine/scene/Component.h"

namespace Kelvaro {

/// Draws its object on top of its siblings.
class KelvaroUIHelper : public engine::Component {
public:
    bool setObjectAsLastSyblingOnStart = false;

    void onStart() override {
        const engine::SceneObject* parent = object().parent();
        if (setObjectAsLastSyblingOnStart && parent) object().setSiblingIndex(parent->childCount() - 1);
    }

    FIELDS(setObjectAsLastSyblingOnStart)
};
REGISTER(KelvaroUIHelper);

}  // namespace Kelvaro
