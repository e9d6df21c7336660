#pragma once

#include "courses/content/KelvaroCourseList.h"
#include "engine/assets/Assets.h"

/// The reading product's courses without their gates, in order.
inline std::vector<Kelvaro::KelvaroCourseSO*> readingCourses() {
    std::vector<Kelvaro::KelvaroCourseSO*> found;
    for (const auto& course :
         engine::assets().content<Kelvaro::KelvaroCourseList>("courses/lists/Reading.json")->courses)
        if (!course->isACourseLock) found.push_back(course.get());
    return found;
}
