
#include "courses/customize/LockItemsOnSliderScript.h"
#include "courses/map/worlds/UnlockNewInstrument.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// Shows the unlock window after a level that has freed one more instrument of the customise screen.
class InstrumentPrize : public Component {
public:
    Ref<UnlockNewInstrument> window;

    void onStart() override {
        const PData& player = userManager().pdata();
        const MapManagerScript& map = *window->mapManager;
        if (!map.isRewardWaiting() || !player.justFinishedANewSkillGame) return;
        const int top = player.GetTopLevelNr(map.mapName());
        const int elsewhere = LockItemsOnSliderScript::levelReached(player, /*exceptOn=*/map.mapName());
        const int newest = lastFreeInstrument(std::max(top, elsewhere));
        if (newest > lastFreeInstrument(std::max(top - 1, elsewhere)) &&
            newest < std::ssize(window->instruments))
            run(present(newest));
    }

    FIELDS(window)

private:
    static int lastFreeInstrument(int topLevel) {
        return LockItemsOnSliderScript::lastFreeItem(LockItemsOnSliderScript::SliderOfKind::instrument,
                                                     topLevel);
    }

    /// When the stars have been shown, and before the avatar would walk on.
    Routine present(int instrumentNr) {
        co_await seconds(0.1);
        window->mapManager->clearMapManagerInvokes();
        co_await until([this] { return !window->mapManager->isRewarding(); });
        window->setInstrument(instrumentNr);
        window->object().show();
    }
};
REGISTER(InstrumentPrize);

}  // namespace Kelvaro
