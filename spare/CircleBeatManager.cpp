#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "spare/CircleBeat.h"

namespace Kelvaro {

/// Rings in rings, each in twice as many parts as the one inside it.
class CircleBeatManager : public engine::Component {
public:
    engine::Ref<engine::SceneObject> circle;  // to make copies of

    void onStart() override {
        constexpr int rings = 5;
        for (int ring = 0; ring < rings; ++ring)
            for (int part = 0; part < 1 << ring; ++part) add(ring, part);
    }

    FIELDS(circle)

private:
    void add(int ring, int part) {
        using engine::Random;
        engine::SceneObject& copy = engine::world().copy(*circle);
        copy.setSiblingIndex(0);  // the larger rings lie behind
        copy.show();
        copy.name = "CircleBeat_" + std::to_string(part) + "_" + std::to_string(ring);
        auto& beat = copy.getOrAdd<CircleBeat>();
        beat.color = {Random::real(0, 1), Random::real(0, 1), Random::real(0, 1)};
        beat.size = 360.f / float(1 << ring);
        beat.outerPos = 200 + 50 * float(ring);
        beat.startPos = float(part) * beat.size;
    }
};
REGISTER(CircleBeatManager);

}  // namespace Kelvaro
