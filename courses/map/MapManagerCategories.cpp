// How `MapManagerScript` shows one category at a time.

#include "app/GameManagerScript.h"
#include "courses/map/MapManagerScript.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/map/categories/SkillGameMenu.h"

namespace Kelvaro {

using namespace engine;

namespace {

/// The first that waits to be played, so that no card is walked past. Where all are done the last game, as
/// a gift would open again.
LevelLocationScript& nextInCategory(const std::vector<LevelLocationScript*>& nodes) {
    using enum LevelLocationScript::State;
    const auto waiting = std::ranges::find(nodes, Playable, &LevelLocationScript::state);
    if (waiting != nodes.end()) return **waiting;
    const auto isGame = [](auto* node) { return node->kelvaroLevel && node->kelvaroLevel->givesStars(); };
    const auto game = std::find_if(nodes.rbegin(), nodes.rend(), isGame);
    return game != nodes.rend() ? **game : *nodes.back();
}

}  // namespace

std::vector<LevelLocationScript*> MapManagerScript::nodesOfCategory(int type) const {
    return holders_.at(type)->getAll<LevelLocationScript>(/*inactiveToo=*/true);
}

/// Stars, jam and key, as the player has them now.
void MapManagerScript::fillCategoryMenu() {
    using enum SkillGameItem::skillGameType;
    const std::pair<SkillGameItem::skillGameType, const char*> kinds[] = {{Instrument, "theory_instruments"},
                                                                          {Rhythm, "theory_rhythm"},
                                                                          {Melody, "theory_melody"},
                                                                          {Piano, "theory_keyboard"}};
    skillGameGUI->skillGameItems.clear();
    for (int type = 0; type < std::ssize(kinds); ++type) {
        SkillGameItem item{.gameType = kinds[type].first, .displayName = kinds[type].second};
        for (const auto* node : nodesOfCategory(type)) {
            if (!node->kelvaroLevel || !node->kelvaroLevel->givesStars()) continue;
            item.starsAvailable += int(node->stars.size());
            item.starsCollected += int(playerIcon->starsOf(node->levelNr).count());
        }
        skillGameGUI->UpdateButton(item);
    }
    skillGameGUI->UpdateTotalProgress();
    skillGameGUI->updateKey();
}

/// Back from a level the child is where they were, to be rewarded there and to walk on.
std::optional<int> MapManagerScript::categoryInPlay() const {
    const auto& chosen = GameManagerScript::instance->kelvaroLevel;
    const auto isInPlay = [&](const LevelLocationScript* node) {
        return node->levelNr == playerIcon->GetLevelGroupCurrentLevel() &&
               (chosen.get() == node->kelvaroLevel.get() || isRewardWaiting());
    };
    for (int type = 0; type < std::ssize(holders_); ++type)
        if (std::ranges::any_of(nodesOfCategory(type), isInPlay)) return type;
    return std::nullopt;
}

/// And not at the menu.
bool MapManagerScript::isInCategory() const {
    return skillGameGUI && std::ranges::any_of(holders_, [](auto& each) { return each->isActiveInTree(); });
}

void MapManagerScript::openCategoryMenu() {
    fillCategoryMenu();
    GameManagerScript::instance->onProgressChanged.connect(*this, [this] { fillCategoryMenu(); });
    const auto current = categoryInPlay();
    current ? showCategory(*current) : NavigateBack();
}

void MapManagerScript::showCategory(int type) {
    for (int each = 0; each < std::ssize(holders_); ++each) holders_[each]->parent()->setActive(each == type);
    skillGameGUI->CategoryButtonsActive(false);
    skillGameGUI->UpdateLocationIndicator(type);
}

void MapManagerScript::NavigateToCategory(int type) {
    const auto nodes = nodesOfCategory(type);
    if (nodes.empty()) return;
    showCategory(type);
    playerIcon->standOn(*nodes.front());
    playerIcon->MoveToLocation(nextInCategory(nodes));
}

void MapManagerScript::NavigateToJam(LevelLocationScript& jam) {
    jam.levelNr = int(nodes_.size());  // no level's number, so that it passes for none of them
    playerIcon->OpenJam(jam);
}

void MapManagerScript::NavigateBack() {
    // The avatar only stops, behind the menu: it is the one that fetches the key.
    playerIcon->stopRoutines();
    leaveLevel();
    for (const auto& holder : holders_) holder->parent()->hide();
    skillGameGUI->CategoryButtonsActive(true);
    skillGameGUI->UpdateLocationIndicator(std::nullopt);
}

}  // namespace Kelvaro
