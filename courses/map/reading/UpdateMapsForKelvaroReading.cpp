/*
 * Sets up a reading map on start from its course and the player's data: title, progress, setting,
 * background and trophy. The drop-down and the next course, set up in the same pass, share two
 * lists of courses.
 */
#include "courses/map/reading/UpdateMapsForKelvaroReading.h"

#include "courses/map/reading/BookCaseTrophy.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PaintingFile.h"

namespace Kelvaro {

using namespace engine;

REGISTER(UpdateMapsForKelvaroReading);

void UpdateMapsForKelvaroReading::onStart() {
    // The steps below go through course(), which dereferences the map's course.
    if (!mapManagerScript->kelvaroCourse) return;
    updateMap();
    updateSettingsImage();
    changeBGToUserBG();
    updateDropDownContent();
    // Searches the lists that updateDropDownContent has just filled, so it can't come before it.
    updateNextCourse();
    updateTrophy();
}

void UpdateMapsForKelvaroReading::updateMap() {
    if (mapName) mapName->text = course().title;
    courseIcon->picture = course().icon;
    kelvaroStarProgressBar->value = CourseProgress(course(), userManager().pdata()).share();
}

void UpdateMapsForKelvaroReading::updateSettingsImage() {
    const std::array pictures{settingsListenAndRead, settingsListenOnly, settingsReadOnly};
    // The setting serves as an index: 0, 1 or 2 switches on the picture at that place and switches
    // off the others.
    for (int way = 0; way < std::ssize(pictures); ++way)
        if (pictures[way]) pictures[way]->setActive(way == userManager().pdata().pictureInstructions);
}

void UpdateMapsForKelvaroReading::changeBGToUserBG() {
    if (!backgroundImage) return;
    backgroundImage->picture = loadPainting(course().title, userManager().whoPlays().maker());
    // Without a painting the scenery stays in view.
    if (!backgroundImage->picture) return;
    backgroundImage->object().show();
    scenery->hide();
    SeePaintingBtn->show();
}

void UpdateMapsForKelvaroReading::updateTrophy() {
    // Places that are switched off are searched too, so the bookcase needn't be open.
    for (const auto* place : bookCase->getAll<BookCaseTrophy>(/*inactiveToo=*/true))
        if (place->trophy->rewardCourse.get() == &course()) trophyImage->picture = place->trophy->sprite;
}

}  // namespace Kelvaro
