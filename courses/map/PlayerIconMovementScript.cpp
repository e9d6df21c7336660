/*
 * Sets the child's figure up when a map starts, and works out from the player's record which nodes
 * are locked, playable or played. Taps are connected first, then the top level is raised, the
 * nodes are drawn from it, and the figure is put on its node; the hints come last because they ask
 * for that node. Later changes of progress run through the same drawing step, which can open nodes
 * but not close them. Walking and the opening of nodes build on the states and the current level
 * kept here.
 */
#include "courses/map/PlayerIconMovementScript.h"

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "courses/content/CourseProgress.h"
#include "courses/counters/SideBarArea.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;
using enum LevelLocationScript::State;

REGISTER(PlayerIconMovementScript);

namespace {
const PData& player() { return UserManagerScript::instance->pdata(); }
}  // namespace

void PlayerIconMovementScript::onStart() {
    // Everything below asks for the current node, and looking up node 0 in an empty list would
    // throw.
    if (levelCount() == 0) return object().hide();
    StartPlayerIcon();
    updateDifficultyButtons();
    if (mapManagerScript->isRewardWaiting()) return cheer();
    mascot().play("wave");
    hintNextStep();
}

std::string PlayerIconMovementScript::nextStep() const {
    // The empty phrase keeps hintNextStep() and remind() silent alike.
    if (!currentLocation().object().parent()->isActiveInTree()) return "";
    return mapManagerScript->nextToPlay() ? guide->start : guide->finished;
}

void PlayerIconMovementScript::hintNextStep() {
    if (const std::string phrase = nextStep(); !phrase.empty()) guide->hint(phrase);
}

void PlayerIconMovementScript::remind() {
    const auto& review = mapManagerScript->kelvaroReview;
    const std::string phrase = nextStep();
    // nextStep() knows nothing of a walk, an open gift or the review prompt, so they are asked
    // about here. A map may have no prompt, hence the test before the call.
    if (phrase.empty() || isMoving || isLeaving_ || didShowReward || (review && review->isActive())) return;
    if (const auto next = mapManagerScript->nextToPlay()) scrollView->moveToGO(node(*next).object());
    guide->say(phrase);
}

void PlayerIconMovementScript::StartPlayerIcon() {
    for (const auto& each : mapManagerScript->nodes()) answerTapsOn(*each);
    // Has to come before showProgress(), because stateOf() compares the nodes of a plain map with
    // the top level.
    mapManagerScript->raiseTopLevel();
    showProgress();
    GameManagerScript::instance->onProgressChanged.connect(*this, [this] { showProgress(); });
    standOn(node(mapManagerScript->placeToArriveAt()));
    // Comes after standOn(), which sets currentLevel; before it, the number of another node would
    // be recorded.
    UserManagerScript::instance->pdata().SetCurrentLevelNr(mapManagerScript->mapName(), currentLevel);
}

/// Also what another device has earned while the map was open. A node that is open stays so.
void PlayerIconMovementScript::showProgress() {
    for (const auto& each : mapManagerScript->nodes()) {
        if (IsCalendarScene()) continue;
        each->showStars(starsOf(each->levelNr));
        // The larger state wins, which relies on the states being ordered from Locked over
        // Playable to Played. A node that a tap or a walk has opened isn't locked again when the
        // record lags behind.
        each->setState(std::max(each->state(), stateOf(*each)));
    }
    updateSideBars();
}

void PlayerIconMovementScript::updateSideBars() {
    for (auto* area : world().findAll<SideBarArea>()) area->updateStars();
}

void PlayerIconMovementScript::updateDifficultyButtons() {
    if (changeDifficultyIndicator) changeDifficultyIndicator->ChangeTitle(player().difficulty);
}

void PlayerIconMovementScript::answerTapsOn(Node& tapped) {
    tapped.onChosen.connect(*this, [this, &tapped] { MoveToLocation(tapped); });
    tapped.onRefused.connect(*this, [this] { guide->say(guide->locked); });
}

// How far the child has come

bool PlayerIconMovementScript::IsCalendarScene() {
    return SceneManagement::SceneManager::GetActiveScene().starts_with("Calendar");
}

int PlayerIconMovementScript::LevelInRange(int levelNr, int maxLevels) {
    // With 10 levels, 12 gives 9 and -1 gives 0, but 10 stays 10, one past the last node.
    // passFrontier() hands over that number at the last node, and stateOf() then finds every node
    // below the top. So the result has to pass hasNode() before it is used to look up a node.
    return std::max(levelNr > maxLevels ? maxLevels - 1 : levelNr, 0);
}

int PlayerIconMovementScript::GetLevelGroupTopLevel() const {
    return LevelInRange(player().GetTopLevelNr(mapManagerScript->mapName()), levelCount());
}

int PlayerIconMovementScript::GetLevelGroupCurrentLevel() const {
    return LevelInRange(player().GetCurrentLevelNr(mapManagerScript->mapName()), levelCount());
}

bool PlayerIconMovementScript::hasNode(int levelNr) const { return levelNr >= 0 && levelNr < levelCount(); }

bool PlayerIconMovementScript::isOnItsPath(int levelNr) const {
    // Nodes of one category share one path object, so comparing the pointers is enough. hasNode()
    // comes first because the lookup throws outside the list.
    return hasNode(levelNr) && node(levelNr).path.get() == currentLocation().path.get();
}

LevelStars PlayerIconMovementScript::starsOf(int levelNr) const {
    const MapManagerScript& map = *mapManagerScript;
    return map.kelvaroCourse ? CourseProgress(*map.kelvaroCourse, player()).stars(levelNr)
                             : player().GetLevelStars(map.mapName(), levelNr);
}

bool PlayerIconMovementScript::isCollectedKey(int levelNr) const {
    // The number may be one past the last node, so hasNode() is asked first. The level's keyID is
    // read for key nodes alone.
    return hasNode(levelNr) && node(levelNr).levelType() == typeKeyReward &&
           player().HasCollectedKey(node(levelNr).kelvaroLevel->keyID);
}

// Which nodes are open

LevelLocationScript::State PlayerIconMovementScript::stateOf(const Node& asked) const {
    const MapManagerScript& map = *mapManagerScript;
    const bool isAnyOrder = map.kelvaroCourse && map.kelvaroCourse->playLevelsInAnyOrder;
    if (isAnyOrder || GameManagerScript::_openMode) return Played;
    // Categories don't look at the top level at all: each node is judged by its own traces and by
    // the node before it.
    if (map.useCatagories) {
        // A card leaves no trace, but whoever has won the game behind it has come by.
        const int witness = asked.levelNr + (asked.levelType() == typeLearningCard ? 1 : 0);
        // Here a card at 4 is done as soon as the game at 5 has stars. A gift is done once the
        // player owns its item.
        const bool isDone = starsOf(witness).any() || isOwnedGift(asked);
        return isDone ? Played : isNextInCategory(asked) ? Playable : Locked;
    }
    // With a top of 5, nodes 0 to 4 are Played, 5 is Playable and 6 is Locked. If 5 is a key that
    // was collected, it is Played as well.
    const int top = GetLevelGroupTopLevel();
    if (asked.levelNr > top) return Locked;
    // The top level never moves past a key.
    return asked.levelNr < top || isCollectedKey(top) ? Played : Playable;
}

bool PlayerIconMovementScript::isNextInCategory(const Node& asked) const {
    // Numbers run on from holder to holder, so for the first node of a category levelNr - 1 would
    // be the last node of another one, or -1.
    if (asked.object().siblingIndex() == 0) return true;
    const Node& before = node(asked.levelNr - 1);
    // A card or a gift lets the child past even unopened: with a gift at 6, node 7 is playable at
    // once. A game has to have won stars first.
    return starsOf(before.levelNr).any() || before.levelType() == typeLearningCard ||
           before.levelType() == typeReward;
}

bool PlayerIconMovementScript::isOwnedGift(const Node& asked) const {
    const auto* item = asked.kelvaroLevel ? asked.kelvaroLevel->rewardItem.get() : nullptr;
    return item && item->checkIfItemHasBeenBought(UserManagerScript::instance.get());
}

void PlayerIconMovementScript::setLevelPlayable(Node& opened) {
    // Without the test, a walk to a node that was Played would set it back to Playable.
    if (opened.state() == Locked) opened.setState(Playable);
}

}  // namespace Kelvaro
