// What `PlayerIconMovementScript` does at a gift, a learning card, a key and a diploma.

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "courses/content/CourseProgress.h"
#include "courses/dressup/DressUpPopoverManager.h"
#include "courses/map/KelvaroMapRewardItem.h"
#include "courses/map/LearningCardMapItem.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/scene/World.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// The node needs no playing: at the top level it opens the way on. Categories are played side by side, and
/// none of them may carry the top level past the others.
void PlayerIconMovementScript::passFrontier() {
    setLevelPlayed(currentLocation());
    const int next = currentLevel + 1;
    if (mapManagerScript->useCatagories) {
        // The next number may belong to another category, whose first node must not be opened from
        // here.
        if (isOnItsPath(next)) setLevelPlayable(node(next));
        return;
    }
    // With a top of 5, a visit to node 3 ends here and leaves the record alone, while one to node
    // 5 opens 6 and makes 6 the top.
    if (currentLevel < GetLevelGroupTopLevel()) return;
    // Behind the last node there is nothing to open, yet its number is still recorded as the top,
    // which marks the whole map as done.
    if (hasNode(next)) setLevelPlayable(node(next));
    userManager().SavePlayerProgress(
        [&](PData& player) { player.SetTopLevelNr(mapManagerScript->mapName(), next); }, {"topLevel"}, false);
}

// Gift and card

void PlayerIconMovementScript::openReward() {
    constexpr float unwrapping = 2;  // seconds
    auto& gift = *currentLocation().get<KelvaroMapRewardItem>();
    passFrontier();
    // The way is opened and the item saved before the unwrapping starts, so a child who walks off
    // during those two seconds keeps both. The cost of 0 makes it a gift.
    if (gift.rewardItem) gift.rewardItem->saveItemToUser(&userManager(), /*storeItemCost=*/0);
    if (gift.rewardOpened) return showReward();
    gift.unwrap();
    // A call left over from an earlier visit would otherwise show the gift a second time.
    cancelCalls();
    callLater(&PlayerIconMovementScript::showReward, unwrapping);
}

void PlayerIconMovementScript::showReward() {
    auto* gift = currentLocation().get<KelvaroMapRewardItem>();
    // Two seconds may have passed since openReward(). The child may be walking by now, or stand on
    // a node without a gift, so all of it is checked anew.
    if (!gift || !gift->rewardItem || isMoving) return;
    const KelvaroStoreItemSO& item = *gift->rewardItem;
    gift->showReward();
    auto* popover = world().find<DressUpPopoverManager>(/*inactiveToo=*/true);
    // With no popover there is nothing whose closing could start the walk, so it starts here.
    if (!popover) return moveToNextLevel();
    popover->object().show();
    popover->showReward(item.kelvaroCharacter, int(item.itemCatagory), item.itemNr);
    guide->say("gift");
    // Until this is cleared MoveToLocation() refuses to walk, and checkIfWeShouldMoveToNextLevel()
    // knows by it that a walk is due.
    didShowReward = true;
    mapLayer->takesHits = false;
    object().hide();
}

void PlayerIconMovementScript::openLearningcard() {
    // The music stays off until checkIfWeShouldMoveToNextLevel() sets it back to what the player
    // wants.
    mapManagerScript->MuteMusic();
    didShowReward = true;
    currentLocation().get<LearningCardMapItem>()->OpenLearningCard(*currentLocation().kelvaroLevel,
                                                                   learningCardCanvas);
}

void PlayerIconMovementScript::checkIfWeShouldMoveToNextLevel() {
    mapManagerScript->UpdateMusicStatus();
    // The flag has to be cleared before moveToNextLevel(), since MoveToLocation() turns back while
    // it is set. Clearing it also means that a second call doesn't walk one node further.
    if (!std::exchange(didShowReward, false)) return;
    // A card opens the way only now, when it closes. For a gift openReward() has done so already,
    // and the repetition changes nothing, as its node now lies below the top.
    passFrontier();
    moveToNextLevel();
}

// The end of a course

void PlayerIconMovementScript::openKey(Node& keyLevel) {
    constexpr float shownFor = 2.5f;  // seconds
    const KelvaroLevelSO& key = *keyLevel.kelvaroLevel;
    // From here on MoveToLocation() and OpenLevel() do nothing, so no tap can start a walk or a
    // level before the start screen comes. passFrontier() isn't called, and the top level stays on
    // the key.
    isLeaving_ = true;
    setLevelPlayed(keyLevel);
    keyFlight->fly(keyLevel.object(), key.keySVGAsset, key.keyColor);
    cheer();
    guide->say("key");
    // Only a key that is new to the player is saved and reported; a repeated visit just plays the
    // scene.
    if (userManager().pdata().AddCollectedKey(key.keyID)) {
        userManager().SavePlayerProgress(nullptr, {"collectedKeys"}, false);
        logCourseFinish();
    }
    GameManagerScript::instance->loadingKey = key.keySVGAsset;
    callLater(&PlayerIconMovementScript::goToStartScreen, shownFor);
}

/// Not from under what the child has opened meanwhile.
void PlayerIconMovementScript::goToStartScreen() {
    // While the focus lies within an opened area, this asks again every half second, so the child
    // leaves the map only after closing it.
    if (focus().isWithinArea()) return callLater(&PlayerIconMovementScript::goToStartScreen, 0.5f);
    userManager().OpenMainScene(/*useLoadingScene=*/true);
}

void PlayerIconMovementScript::openDiplomaCourseEnding() {
    const auto& course = mapManagerScript->kelvaroCourse;
    if (!course) return;
    endJam->showCourse(*course, CourseProgress(*course, userManager().pdata()));
    diplomaCanvas->show();
    confetti->show();
    guide->say("diploma");
    // The course's title is kept among the collected keys, which is how a diploma seen before is
    // recognised.
    const bool isNew = userManager().pdata().AddCollectedKey(course->title);
    // Stands before the return below, so that the way is opened for a known diploma too.
    passFrontier();
    if (!isNew) return;
    userManager().SavePlayerProgress(nullptr, {"collectedKeys"}, false);
    logCourseFinish();
}

void PlayerIconMovementScript::logCourseFinish() const {
    using Report = KelvaroAnalytics::KAmplitude;
    const PData& player = userManager().pdata();
    // Both callers add the new key first, so the list and the count already include the course
    // just finished.
    Report::setUserProperty("Courses Finished", player.collectedKeys);
    Report::setUserProperty("Courses Total Finished", player.GetCollectedKeysCount());
    const auto& course = mapManagerScript->kelvaroCourse;
    // The two properties above are set on a map without a course as well; the event needs the
    // course for its name and stars.
    if (!course) return;
    Report::logEvent("Course Finish", {{"Name", course->title},
                                       {"Level", player.currentCourse},
                                       {"Last Step", GameManagerScript::instance->selectedLevelNr},
                                       {"Stars Won", CourseProgress(*course, player).earnedStars()}});
}

}  // namespace Kelvaro
