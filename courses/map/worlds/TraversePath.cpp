#include <string>

#include "courses/map/MapPath.h"
#include "engine/animation/Tween.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

/// Moves its object along the `MapPath` of that name, again and again. Both have the same parent.
class TraversePath : public Component {
public:
    std::string pathName;
    int traverseTime = 10;  // seconds a pass
    float delayTime = 0;

    void onStart() override {
        const SceneObject* named = world().findByName(pathName);
        const Ref<MapPath> path = named ? named->get<MapPath>() : nullptr;
        if (!path) throw std::logic_error("there is no path \"" + pathName + "\"");
        const auto standAt = [this, path](float way) {
            transform().setLocalPosition({path->pointAt(way), 0});
        };
        standAt(0);
        tween(*this)
            .value(0.f, path->length(), float(traverseTime), standAt)
            .ease(Ease::Linear)
            .forever()
            .delay(delayTime);
    }

    FIELDS(pathName, traverseTime, delayTime)
};
REGISTER(TraversePath);

}  // namespace Kelvaro
