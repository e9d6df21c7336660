#pragma once

#include <string>
#include <vector>

#include "courses/KelvaroLevelSO.h"

namespace Kelvaro {

/// A course: a map of levels.
class KelvaroCourseSO : public engine::ContentAsset {
public:
    std::string title;
    std::string scene;  // of its map
    bool sameLevelsAllDays = false;
    std::vector<engine::Ref<KelvaroLevelSO>> levels;  // in the order of play; some may be none
    engine::Ref<KelvaroCourseSO> nextCourse;

    /// What a player's progress is kept under.
    const std::string& iD() const { return name(); }

    FIELDS(title, scene, sameLevelsAllDays, levels, nextCourse)
};

}  // namespace Kelvaro
