#pragma once

#include <vector>

#include "courses/content/KelvaroCourseSO.h"

namespace Kelvaro {

/// Courses and gates in the order of play, for all screens that list them.
class KelvaroCourseList : public engine::ContentAsset {
public:
    std::vector<engine::Ref<KelvaroCourseSO>> courses;

    FIELDS(courses)
};

}  // namespace Kelvaro
