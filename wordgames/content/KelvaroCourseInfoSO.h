#pragma once

#include <string>

#include "courses/content/KelvaroCourseSO.h"

namespace Kelvaro {

class KelvaroCourseDataSO : public engine::ContentAsset {
public:
    engine::Ref<KelvaroCourseSO> kelvaroCourse;

    FIELDS(kelvaroCourse)
};

/// Stands for a course without loading it. It is the file "CourseInfo/<course>.json".
class KelvaroCourseInfoSO : public engine::ContentAsset {
public:
    std::string courseDataPath;  // of a `KelvaroCourseDataSO`

    /// Loads the course; none where there is no such file.
    KelvaroCourseSO* course() const;

    FIELDS(courseDataPath)
};

}  // namespace Kelvaro
