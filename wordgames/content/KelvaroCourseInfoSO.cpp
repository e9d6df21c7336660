/*
 * Follows a path to a data asset and from there to its course. A missing file gives null before
 * any content is requested.
 */
#include "wordgames/content/KelvaroCourseInfoSO.h"

#include "engine/assets/Assets.h"

namespace Kelvaro {

REGISTER(KelvaroCourseDataSO);
REGISTER(KelvaroCourseInfoSO);

KelvaroCourseSO* KelvaroCourseInfoSO::course() const {
    if (!engine::assets().find(courseDataPath)) return nullptr;
    const auto* data = engine::assets().content<KelvaroCourseDataSO>(courseDataPath);
    return data ? data->kelvaroCourse.get() : nullptr;
}

}  // namespace Kelvaro
