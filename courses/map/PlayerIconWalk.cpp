// How `PlayerIconMovementScript` walks, and enters a level.

#include <cmath>
#include <numbers>

#include "app/GameManagerScript.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/core/Time.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;
using enum SharedUtil::LevelTypeEnum;

namespace {

// In the landscape's units, and in seconds.
constexpr float pace = 450, longestWalk = 2;
constexpr float hopTime = 0.29f, hopHeight = 55;
constexpr float nodeHeight = 62;  // of the soles above the middle of a node

}  // namespace

// Walking

Animator& PlayerIconMovementScript::mascot() const { return *object().child(0)->getBelow<Animator>(true); }

void PlayerIconMovementScript::tap() {
    if (!isMoving) MoveToLocation(currentLocation());
}

void PlayerIconMovementScript::moveToLevel(int levelNr) {
    for (int next = levelNr; isOnItsPath(next) && !isCollectedKey(next); ++next)
        if (node(next).object().isActive()) return MoveToLocation(node(next));
    mapManagerScript->leadOn();
}

void PlayerIconMovementScript::standOn(const Node& level) {
    currentLevel = level.levelNr;
    isMoving = false;
    standAt(level.way);
    scrollView->scrollToProfileImage(/*instant=*/true);
}

void PlayerIconMovementScript::MoveToLocation(Node& level) {
    // A finger may lift from a node over which a card has opened meanwhile.
    if (isLeaving_ || didShowReward) return;
    stopRoutines();
    mapManagerScript->clearMapManagerInvokes();
    guide->hush();
    levelEntry->hide();
    setLevelPlayable(level);
    scrollView->followPlayerIcon();
    run(walkTo(level.levelNr));
}

Routine PlayerIconMovementScript::walkTo(int targetLevel) {
    const float from = way_, to = node(targetLevel).way;
    const float hops = std::ceil(std::min(std::abs(to - from) / pace, longestWalk) / hopTime - 0.2f);
    isMoving = true;
    if (hops > 0) mascot().play("walk");
    for (float done = 0; done < hops;) {
        co_await nextFrame();
        const float before = std::exchange(done, std::min(done + Time::delta / hopTime, hops));
        standAt(std::lerp(from, to, done / hops), std::abs(std::sin(done * std::numbers::pi_v<float>)));
        passNodes(targetLevel);
        if (int(done) > int(before) && !UserManagerScript::instance->pdata().muteBackgroundSound)
            moveSound->play();
    }
    standAt(to);
    passNodes(targetLevel);
    isMoving = false;
    mascot().play("idle");
    // Whatever the child has opened on the way comes first.
    co_await until([] { return !focus().isWithinArea(); });
    openCurrentLocation();
}

/// `jump` is 1 at the top of a hop. Close to a node the figure climbs onto it.
void PlayerIconMovementScript::standAt(float way, float jump) {
    constexpr float onTop = 50, beside = 130;  // from the middle of a node
    way_ = way;
    float nearest = beside;
    for (const auto& each : mapManagerScript->nodes())
        if (each->object().isActive() && isOnItsPath(each->levelNr))
            nearest = std::min(nearest, std::abs(each->way - way));
    const float height = nodeHeight * (1 - glm::smoothstep(onTop, beside, nearest)) + hopHeight * jump;
    transform().setLocalPosition({currentLocation().path->pointAt(way) + Vec2(0, height), 0});
}

/// The player's record follows from node to node, and goes to the disk with the next save.
void PlayerIconMovementScript::passNodes(int targetLevel) {
    while (currentLevel < targetLevel && node(currentLevel + 1).way <= way_) ++currentLevel;
    while (currentLevel > targetLevel && node(currentLevel - 1).way >= way_) --currentLevel;
    UserManagerScript::instance->pdata().SetCurrentLevelNr(mapManagerScript->mapName(), currentLevel);
}

void PlayerIconMovementScript::openCurrentLocation() {
    currentLocation().animator->playFromStart("bounce");
    switch (currentLocation().levelType()) {
        case typeReward:
            return openReward();
        case typeLearningCard:
            return openLearningcard();
        case typeKeyReward:
            return openKey(currentLocation());
        case typeDiplomaCourseFinished:
            return openDiplomaCourseEnding();
        default:
            return OpenLevelEntry();
    }
}

// Entering

void PlayerIconMovementScript::OpenLevelEntry() {
    if (!currentLocation().kelvaroLevel) return;
    currentLocation().handOver();
    levelEntry->show();
    guide->hint("play");
}

void PlayerIconMovementScript::OpenJam(Node& jamObject) {
    jamObject.handOver();
    OpenLevel();
}

void PlayerIconMovementScript::OpenLevel() {
    if (!std::exchange(isLeaving_, true)) GameManagerScript::instance->goToSelectedLevel();
}

}  // namespace Kelvaro
