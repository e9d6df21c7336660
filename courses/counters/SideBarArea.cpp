#include "courses/counters/SideBarArea.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "courses/counters/MapItemFrame.h"
#include "engine/core/EnumNames.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(SideBarArea);

namespace {

struct StarCount {
    int stars = 0, total = 0;
};

StarCount starsOfCourse(const GameManagerScript& game, const KelvaroCourseSO& course) {
    return {game.getUserStarsForCourse(course), game.getTotalStarsForCourse(course)};
}

StarCount starsOfWorld(const PData& player, KelvaroMapNames world) {
    constexpr int totals[]{0, 135, 105, 90, 69};  // in the order of the names
    const std::string name(engine::EnumNames<KelvaroMapNames>::of(world));
    return {player.CountLevelGroupSavedStars(name), totals[int(world)]};
}

}  // namespace

void SideBarArea::onStart() {
    const auto* locations = mapButtonCountAllLevels ? engine::world().findByName("locations") : nullptr;
    if (locations) {
        levelsInArea.clear();
        for (const auto& node : locations->children()) levelsInArea.emplace_back(node.get());
    }
    updateStars();
}

void SideBarArea::updateStars() {
    const auto game = GameManagerScript::instance;
    if (!game) return;
    auto show = [this](StarCount count) {
        if (auto* counterText = object().getBelow<engine::Label>())
            counterText->text = fmt::format("{}/{}", count.stars, count.total);
    };
    if (kelvaroCourse) return show(starsOfCourse(*game, *kelvaroCourse));
    if (useSelectedWorldMap) return show(starsOfWorld(game->userManagerScript->pdata(), worldMap));
    if (levelsInArea.empty() || !game->kelvaroCourse) return;
    const StarCount area = starsOfCourse(*game, *game->kelvaroCourse);
    show(area);
    if (auto* frame = object().getBelow<MapItemFrame>()) frame->rate(area.stars, area.total);
}

}  // namespace Kelvaro
