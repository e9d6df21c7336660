#include <vector>

#include "engine/graphics/shapes/LineStrip.h"

namespace Kelvaro {

using namespace engine;

/// Lays the line on its object through some places of a map, unless it has points already.
class pathLineRenderer : public Component {
public:
    std::vector<Ref<SceneObject>> locations;

    void onStart() override {
        LineStrip& line = *get<LineStrip>();
        if (!line.points.empty()) return;
        line.isInWorld = true;
        for (const auto& location : locations)
            if (location.get() != &object())
                line.points.emplace_back(Vec2(location->transform.position()), -1);
    }

    FIELDS(locations)
};
REGISTER(pathLineRenderer);

}  // namespace Kelvaro
