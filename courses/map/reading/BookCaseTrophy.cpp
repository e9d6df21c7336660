/*
 * Fills a place in the bookcase from its trophy's course and the player's progress, anew each time
 * it is enabled; the trophy and its course must be set.
 */
#include "courses/map/reading/BookCaseTrophy.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(BookCaseTrophy);

void BookCaseTrophy::onEnable() {
    const KelvaroCourseSO& course = *trophy->rewardCourse;
    const CourseProgress progress(course, UserManagerScript::instance->pdata());
    image->picture = trophy->sprite;
    if (progress.hasAllStars()) image->color = engine::Color::white();
    courseName->text = course.title;
    courseStars->text = progress.starsText();
    // Compares addresses, so it takes the very course object that the game holds as its current
    // one.
    highlight->setActive(GameManagerScript::instance->kelvaroCourse.get() == &course);
}

}  // namespace Kelvaro
