#include "app/GameManagerScript.h"
#include "courses/customize/LockItemsOnSliderScript.h"
#include "courses/map/LevelLocationScript.h"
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
        const int elsewhere = LockItemsOnSliderScript::levelReached(player, /*exceptOn=*/map.mapName());
        const int here = LockItemsOnSliderScript::levelReachedOn(map.mapName(), player);
        const int newest = lastFreeInstrument(std::max(here, elsewhere));
        if (newest <= lastFreeInstrument(std::max(reachedBefore(map, player), elsewhere)) ||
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

    /// Without the game that was just played. A gift or card on the way there has opened the next node
    /// without a word, so what that has freed is news, too.
    static int reachedBefore(const MapManagerScript& map, const PData& player) {
        const int top = player.GetTopLevelNr(map.mapName());
        int reached = 0, won = 0;
        for (const auto& node : map.nodes()) {
            const auto& level = node->kelvaroLevel;
            if (node->levelNr == GameManagerScript::instance->selectedLevelNr || !level ||
                !level->givesStars())
                continue;
            const bool isWon = player.GetLevelStars(map.mapName(), node->levelNr).any();
            const bool isPlayed = isWon || player.TryGetJLevelProgress(map.mapName(), node->levelNr) ||
                                  (!level->keepsResult() && node->levelNr < top);
            won += isWon;
            if (isPlayed) reached = std::min(node->levelNr + 1, top);
        }
        return std::max(reached, won);
    }
};
REGISTER(InstrumentPrize);

}  // namespace Kelvaro
