/*
 * Fills one row of the course list and makes it visible; the row keeps its course, so that a tap
 * on it can be led there.
 */
#include "courses/map/reading/DropDownCourseName.h"

#include <fmt/format.h>

namespace Kelvaro {

REGISTER(DropDownCourseName);

void DropDownCourseName::show(KelvaroCourseSO& course, int place, const CourseProgress& progress,
                              bool isLocked) {
    kelvaroCourseSO = &course;
    object().name = course.iD();
    courseName->text = fmt::format("{}. {}", place, course.title);
    courseStars->text = progress.starsText();
    icon->picture = course.icon;
    courseStars->object().setActive(!isLocked);
    lock->setActive(isLocked);
    object().show();
}

}  // namespace Kelvaro
