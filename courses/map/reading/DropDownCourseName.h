#pragma once

#include "courses/content/CourseProgress.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// One row of a map's list of courses.
class DropDownCourseName : public engine::Component {
public:
    engine::Ref<engine::Label> courseName, courseStars;
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::SceneObject> lock;  // in the place of the stars
    engine::Ref<KelvaroCourseSO> kelvaroCourseSO;

    /// `place` counts from 1.
    void show(KelvaroCourseSO& course, int place, const CourseProgress& progress, bool isLocked);

    FIELDS(courseName, courseStars, icon, lock)
};

}  // namespace Kelvaro
