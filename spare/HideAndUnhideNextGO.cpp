#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows one object after the other, and then the first again.
class HideAndUnhideNextGO : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> gos;
    int showGONr = 0;

    void showNextGO() {
        if (gos.empty()) return;
        show(false);
        showGONr = (showGONr + 1) % int(gos.size());
        show(true);
    }

    FIELDS(gos, showGONr)
    OPERATIONS(showNextGO)

private:
    void show(bool isShown) {
        if (auto& go = gos.at(std::size_t(showGONr))) go->setActive(isShown);
    }
};
REGISTER(HideAndUnhideNextGO);

}  // namespace Kelvaro
