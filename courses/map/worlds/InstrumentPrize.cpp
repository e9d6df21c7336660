
#include "app/GameManagerScript.h"
#include "courses/customize/LockItemsOnSliderScript.h"
#include "courses/map/worlds/UnlockNewInstrument.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// Has the map show the unlock window after a level that has freed one more instrument of the customise
/// screen. A child who has chosen another way by then isn't held up.
class InstrumentPrize : public Component {
public:
    Ref<UnlockNewInstrument> window;

    void onStart() override {
        const PData& player = userManager().pdata();
        MapManagerScript& map = *window->mapManager;
        if (!map.isRewardWaiting() || !player.justFinishedANewSkillGame) return;
        const int top = player.GetTopLevelNr(map.mapName());
        if (top != GameManagerScript::instance->selectedLevelNr + 1) return;  // an earlier one, won at last
        const int elsewhere = LockItemsOnSliderScript::levelReached(player, /*exceptOn=*/map.mapName());
        const int newest = lastFreeInstrument(std::max(top, elsewhere));
        if (newest <= lastFreeInstrument(std::max(top - 1, elsewhere)) ||
            newest >= std::ssize(window->instruments))
            return;
        window->setInstrument(newest);
        map.prize = &window->object();
    }

    FIELDS(window)

private:
    static int lastFreeInstrument(int topLevel) {
        return LockItemsOnSliderScript::lastFreeItem(LockItemsOnSliderScript::SliderOfKind::instrument,
                                                     topLevel);
    }
};
REGISTER(InstrumentPrize);

}  // namespace Kelvaro
