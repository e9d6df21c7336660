#include "app/gate/KelvaroDropOnMe.h"
#include "engine/ui/Carried.h"
#include "engine/ui/PlaceUnder.h"

namespace Kelvaro {

/// A number of the parental gate. It follows the finger and springs back, right or wrong.
class KelvaroDragAndDrop : public engine::Carried {
public:
    KelvaroDragAndDrop() {
        secondsHome = 0.25f;
        easeHome = engine::Ease::OutBack;
    }

protected:
    /// It counts as soon as it lies over a part of the place.
    void letGo(engine::Vec3 point) override {
        constexpr float reach = 60;  // canvas units
        auto* place = object().parent()->getBelow<KelvaroDropOnMe>();
        if (place && engine::nearnessOf(place->object(), point).beside < reach) place->dropped(object());
    }
};
REGISTER(KelvaroDragAndDrop);

}  // namespace Kelvaro
