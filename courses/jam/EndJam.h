#pragma once

#include "courses/content/CourseProgress.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// The texts of the panel that ends a course.
class EndJam : public engine::Component {
public:
    engine::Ref<engine::Label> endJamStarText, endJamCourseText;
    engine::Ref<engine::Label> nextCourseText;  // hidden, with what is around it, after the last course

    void showCourse(const KelvaroCourseSO& course, const CourseProgress& progress);

    FIELDS(endJamStarText, endJamCourseText, nextCourseText)
};

}  // namespace Kelvaro
