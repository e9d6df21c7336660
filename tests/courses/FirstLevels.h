#pragma once

#include "courses/content/KelvaroCourseSO.h"
#include "engine/assets/Assets.h"

/// Courses grow at their ends. The tests count on these first levels, so those that come later aren't there.
inline void keepFirstLevels() {
    const std::pair<const char*, std::size_t> courses[]{{"Animals", 10},   {"Food", 10},    {"AtHome", 10},
                                                        {"OnTheRoad", 10}, {"Seaside", 12}, {"Space", 12}};
    for (const auto& [id, count] : courses) {
        const std::string file = fmt::format("courses/{}.json", id);
        auto& levels = engine::assets().content<Kelvaro::KelvaroCourseSO>(file)->levels;
        levels.resize(std::min(levels.size(), count));
    }
}
