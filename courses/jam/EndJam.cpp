/*
 * Fills the ending panel from a course and its progress, and hides the next course's part when
 * there is none to follow.
 */
#include "courses/jam/EndJam.h"

#include <fmt/format.h>

namespace Kelvaro {

REGISTER(EndJam);

void EndJam::showCourse(const KelvaroCourseSO& course, const CourseProgress& progress) {
    endJamCourseText->text = course.undertitle;
    endJamStarText->text = progress.starsText();
    nextCourseText->object().parent()->setActive(bool(course.nextCourse));
    if (course.nextCourse) nextCourseText->text = course.nextCourse->undertitle;
}

}  // namespace Kelvaro
