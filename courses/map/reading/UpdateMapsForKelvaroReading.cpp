#include "courses/map/reading/UpdateMapsForKelvaroReading.h"

#include "courses/map/reading/BookCaseTrophy.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"
#include "wordgames/painting/PaintingFile.h"

namespace Kelvaro {

using namespace engine;

REGISTER(UpdateMapsForKelvaroReading);

namespace {

/// The first level that wasn't played, or the last node. A gift, card or key before it comes first as
/// long as the top level hasn't passed it.
int nodeToWaitAt(const KelvaroCourseSO& course, const PData& player) {
    const auto& levels = course.levels;
    const int first = CourseProgress(course, player).firstLevelToPlay().value_or(int(levels.size()));
    const int top = std::max(player.GetTopLevelNr(course.iD()), 0);
    int found = std::min(first, int(levels.size()) - 1);
    for (int before = first - 1; before >= top && !(levels[before] && levels[before]->givesStars()); --before)
        if (levels[before]) found = before;
    return found;
}

}  // namespace

void UpdateMapsForKelvaroReading::onStart() {
    if (!mapManagerScript->kelvaroCourse) return;
    updateMap();
    updateSettingsImage();
    changeBGToUserBG();
    updateDropDownContent();
    updateNextCourse();
    updateTrophy();
    showStarAnimationIfNeeded();
}

void UpdateMapsForKelvaroReading::updateMap() {
    if (mapName) mapName->text = course().title;
    courseIcon->picture = course().icon;
    kelvaroStarProgressBar->value = CourseProgress(course(), userManager().pdata()).share();
    updateStartingLocation();
}

/// Back from a level the avatar stays where it was, and walks on after the reward.
void UpdateMapsForKelvaroReading::updateStartingLocation() {
    PData& player = userManager().pdata();
    const int levelNr = nodeToWaitAt(course(), player);
    if (player.GetTopLevelNr(course().iD()) < levelNr) {
        logInfo("Fixing top level, new top level: {0}", levelNr);
        player.SetTopLevelNr(course().iD(), levelNr);
    }
    if (!mapManagerScript->isRewardWaiting()) player.SetCurrentLevelNr(course().iD(), levelNr);
}

void UpdateMapsForKelvaroReading::showStarAnimationIfNeeded() {
    if (!mapManagerScript->isRewardWaiting() || !mapManagerScript->rewardAnimationGO) return hintNextCourse();
    mapManagerScript->showReward();
    mapManagerScript->walkOnAfterReward();
}

void UpdateMapsForKelvaroReading::updateSettingsImage() {
    const std::array pictures{settingsListenAndRead, settingsListenOnly, settingsReadOnly};
    for (int way = 0; way < std::ssize(pictures); ++way)
        if (pictures[way]) pictures[way]->setActive(way == userManager().pdata().pictureInstructions);
}

void UpdateMapsForKelvaroReading::changeBGToUserBG() {
    if (!backgroundImage) return;
    backgroundImage->picture = loadPainting(course().title, userManager().whoPlays().maker());
    if (!backgroundImage->picture) return;
    backgroundImage->object().show();
    scenery->hide();
    SeePaintingBtn->show();
}

void UpdateMapsForKelvaroReading::updateTrophy() {
    for (const auto* place : bookCase->getAll<BookCaseTrophy>(/*inactiveToo=*/true))
        if (place->trophy->rewardCourse.get() == &course()) trophyImage->picture = place->trophy->sprite;
}

}  // namespace Kelvaro
