#include <vector>

#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// For a page that fills the screen: the scenery behind it rests, instead of being drawn for nobody.
class Covers : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> scenery;

    void onEnable() override {
        for (const auto& part : scenery) part->hide();
    }
    void onDisable() override {
        if (object().isActive()) return;  // the whole scene is going
        for (const auto& part : scenery) part->show();
    }

    FIELDS(scenery)
};

REGISTER(Covers);

}  // namespace Kelvaro
