// How `MapManagerScript` builds the nodes from the course.

#include "courses/content/LevelKinds.h"
#include "courses/map/LevelLocationScript.h"
#include "courses/map/MapManagerScript.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "shared/KeyboardCode.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;

namespace {

// The object named "locations" is looked for only where none has the tag. The list can be empty.
std::vector<SceneObject*> findHolders() {
    auto holders = world().findAllByTag("MapLocations");
    if (SceneObject* named = holders.empty() ? world().findByName("locations") : nullptr)
        holders.push_back(named);
    return holders;
}

// The order is that of the category numbers: 0 instruments, 1 rhythm, 2 melody, 3 piano. The
// holder at each index gets the list at the same index, and the menu counts on the same order.
std::vector<const KelvaroCourseSO::Levels*> levelLists(const KelvaroCourseSO& course, bool inCategories) {
    if (!inCategories) return {&course.levels};
    return {&course.instrumentLevels, &course.rhythmLevels, &course.melodyLevels, &course.pianoLevels};
}

bool isNumbered(const LevelLocationScript& node) {
    const auto type = node.levelType();
    return node.kelvaroLevel && type != typeReward && type != typeLearningCard && type != typeKeyReward;
}

}  // namespace

// Builds first and gathers afterwards, so that nodes already lying in a holder are taken in along
// with the new ones, and a map without a course works with those alone. Numbering comes last
// because it needs the full list and each node's path.
void MapManagerScript::SetupKelvaroCourse() {
    path_ = world().find<MapPath>(/*inactiveToo=*/true);
    if (!path_ || path_->stops.empty()) throw std::logic_error("the map has no landscape with a path");
    const auto holders = findHolders();
    if (kelvaroCourse) {
        const auto lists = levelLists(*kelvaroCourse, useCatagories);
        // Spare holders are allowed: they get no list, but their nodes are still gathered below.
        if (holders.size() < lists.size()) throw std::logic_error("the map lacks a holder of nodes");
        for (std::size_t i = 0; i < lists.size(); ++i) buildNodes(*holders[i], *lists[i]);
    }
    for (SceneObject* holder : holders) {
        holders_.push_back(holder);
        // A path under the holder's parent serves that holder alone. Holders without one share the
        // path of the scene.
        auto* ownPath =
            holder->parent() ? holder->parent()->getBelow<MapPath>(/*inactiveToo=*/true) : nullptr;
        for (auto* node : holder->getAll<LevelLocationScript>(/*inactiveToo=*/true)) {
            node->path = ownPath ? ownPath : path_.get();
            nodes_.push_back(node);
        }
    }
    numberAndPlaceNodes();
}

/// A missing level keeps its number, as a hidden node that the avatar walks past.
void MapManagerScript::buildNodes(SceneObject& holder, const KelvaroCourseSO::Levels& levels) {
    for (const auto& level : levels) {
        const NodeTemplate& own = level ? templateOfKind(*level) : levelTemplate;
        // A kind whose template isn't set falls back on the plain one.
        SceneObject& node = (own ? own : levelTemplate)->make(&holder);
        node.get<LevelLocationScript>()->kelvaroLevel = level;
        if (level) continue;
        logWarning("Missing course level info");
        node.hide();
    }
}

// Gives each node its place in the whole list, its shown number and its spot on the path. A game,
// a gift and a game get `levelNr` 0, 1 and 2, while the games show 1 and 2.
void MapManagerScript::numberAndPlaceNodes() {
    int levelNr = 0, numbered = 0;
    for (const auto& node : nodes_) {
        node->levelNr = levelNr++;
        if (isNumbered(*node)) node->displayLevelNr = ++numbered;
        const auto sharesPath = [&](const auto& other) { return other->path.get() == node->path.get(); };
        // Counts the earlier nodes on the same path, and relies on `levelNr` having just become
        // the index in `nodes_`. With two nodes on one path and a third on another, the third has
        // `levelNr` 2 but is stop 0 of 1.
        const auto before = std::count_if(nodes_.begin(), nodes_.begin() + node->levelNr, sharesPath);
        node->way = node->path->wayToStop(int(before), int(std::ranges::count_if(nodes_, sharesPath)));
        node->get<Box>()->position = node->path->pointAt(node->way);
        node->UpdateLevelInfo();
    }
}

// Returns a reference to a member that may be unset, which `buildNodes` makes up for. Plain levels
// leave the switch for the template at the end.
const MapManagerScript::NodeTemplate& MapManagerScript::templateOfKind(const KelvaroLevelSO& level) const {
    using enum KindOfLevel::Node;
    switch (kindOf(level.levelType).node) {
        case Plain:
            break;
        case Listening:
            return levelInstrumentTemplate;
        case Notes:
            return levelRhythmMelodyTemplate;
        case Memory:
            return levelMemoryTemplate;
        case Question:
            return levelPickOneTemplate;
        case Keyboard:
            return keyboardTemplate(level);
        case PlayAlong:
            return pianoPlayAlongTemplate;
        case Drum:
            return DrumIPlayUPlayTemplate;
        case Jam:
            return jamTemplate;
        case Gift:
            return rewardTemplate;
        case Card:
            return learningCardTemplate;
        case Key:
            return keyLevelTemplate;
        case Diploma:
            return diplomaCourseFinishedTemplate;
    }
    return levelTemplate;
}

// Clapping is asked first and overrides the difficulty code. Then drums part from piano, and turns
// from playing along. `useAllInstrumentTracks` matters only for a piano level that isn't in turns.
const MapManagerScript::NodeTemplate& MapManagerScript::keyboardTemplate(const KelvaroLevelSO& level) const {
    const KeyboardCode code{level.difficulty};
    if (level.IsClapGame()) return DrumIPlayUPlayTemplate;
    if (code.isDrummed()) return code.isInTurns() ? DrumIPlayUPlayTemplate : DrumPlayAlongTemplate;
    if (code.isInTurns()) return pianoIplayUPlayTemplate;
    return level.useAllInstrumentTracks ? pianoFinalPlayAlongTemplate : pianoPlayAlongTemplate;
}

}  // namespace Kelvaro
