/*
 * Counts won and possible stars and writes them on a label. `updateStars` takes the first source
 * that is set: a course, a world, or the area's nodes. It runs on enabling and again from
 * `onStart`, once the list of nodes may have been filled from the scene.
 */
#include "courses/counters/SideBarArea.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "courses/counters/MapItemFrame.h"
#include "courses/map/LevelLocationScript.h"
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

// The enumerator's name is the key of the saved stars, so renaming one would look under another
// key. Its number picks the total, so a new world needs an entry at that place.
StarCount starsOfWorld(const PData& player, KelvaroMapNames world) {
    constexpr int totals[]{0, 135, 105, 90, 69};  // in the order of the names
    const std::string name(engine::EnumNames<KelvaroMapNames>::of(world));
    return {player.CountLevelGroupSavedStars(name), totals[int(world)]};
}

StarCount starsOfNodes(const std::vector<engine::Ref<engine::SceneObject>>& nodes) {
    StarCount count;
    for (const auto& object : nodes) {
        const auto* node = object ? object->get<LevelLocationScript>() : nullptr;
        // A node without a `kelvaroLevel` still counts; one whose level gives no stars adds
        // nothing to either sum.
        if (!node || (node->kelvaroLevel && !node->kelvaroLevel->givesStars())) continue;
        count.stars += node->levelStarCount;
        count.total += CourseProgress::starsPerLevel;
    }
    return count;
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
    // Returning here, and for a world below, keeps the frame from being rated.
    if (kelvaroCourse) return show(starsOfCourse(*game, *kelvaroCourse));
    if (useSelectedWorldMap) return show(starsOfWorld(game->userManagerScript->pdata(), worldMap));
    // With no nodes, label and frame stay as they are, even if the open map has a course.
    if (levelsInArea.empty()) return;
    const auto& course = game->kelvaroCourse;
    // On a newer map the area stands for the whole course; only an old map, or one without a
    // course, is summed node by node.
    const StarCount area =
        course && !course->oldKelvaroMap ? starsOfCourse(*game, *course) : starsOfNodes(levelsInArea);
    show(area);
    if (auto* frame = object().getBelow<MapItemFrame>()) frame->rate(area.stars, area.total);
}

}  // namespace Kelvaro
