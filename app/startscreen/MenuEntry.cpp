#include "engine/ui/Button.h"

namespace Kelvaro {

/// A place in the side menu. It is there only when its section leads somewhere.
class MenuEntry : public engine::Component {
public:
    engine::Ref<engine::SceneObject> section;

    void onCreate() override { object().setActive(leadsSomewhere()); }

    FIELDS(section)

private:
    /// A list of courses makes its buttons only when it is first shown.
    bool leadsSomewhere() const {
        bool hasRoad = false;
        if (section)
            section->walk([&](engine::SceneObject& part) {
                hasRoad = hasRoad || part.get<engine::Button>() || part.get("KelvaroCourses");
                return !hasRoad;
            });
        return hasRoad;
    }
};
REGISTER(MenuEntry);

}  // namespace Kelvaro
