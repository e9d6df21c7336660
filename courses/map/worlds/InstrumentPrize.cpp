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
        const int justPlayed = player.GetCurrentLevelNr(map.mapName());
        const int elsewhere = LockItemsOnSliderScript::levelReached(player, /*exceptOn=*/map.mapName());
        const int newest = lastFreeInstrument(std::max(levelPlayedTo(map, player), elsewhere));
        if (newest <= lastFreeInstrument(std::max(levelPlayedTo(map, player, justPlayed), elsewhere)) ||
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

    /// By the games that the map has rewarded, but for one. What a gift, a card or a game without a star has
    /// freed on the way was free without a word, so it is news with the next of them.
    static int levelPlayedTo(const MapManagerScript& map, const PData& player, int without = -1) {
        int reached = 0, won = 0;
        for (const auto& node : map.nodes()) {
            const auto& level = node->kelvaroLevel;
            if (node->levelNr == without || !level || !level->givesStars()) continue;
            const bool isWon = player.GetLevelStars(map.mapName(), node->levelNr).any();
            won += isWon;
            if (isWon || player.TryGetJLevelProgress(map.mapName(), node->levelNr))
                reached = std::min(node->levelNr + 1, player.GetTopLevelNr(map.mapName()));
        }
        return std::max(reached, won);
    }
};
REGISTER(InstrumentPrize);

}  // namespace Kelvaro
