#include "engine/scene/Component.h"

namespace Kelvaro {

class KelvaroUIHelper : public engine::Component {
public:
    bool setObjectAsLastSyblingOnStart = false;  // so that it is drawn on top of them

    void onStart() override {
        const engine::SceneObject* parent = object().parent();
        if (setObjectAsLastSyblingOnStart && parent) object().setSiblingIndex(parent->childCount() - 1);
    }

    FIELDS(setObjectAsLastSyblingOnStart)
};
REGISTER(KelvaroUIHelper);

}  // namespace Kelvaro
