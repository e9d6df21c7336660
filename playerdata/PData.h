#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Describe.h"

namespace Kelvaro {

/// What is known of one player. Courses are named by their id.
class PData {
public:
    std::map<std::string, int> topLevel;                  // the highest one reached
    std::map<std::string, std::vector<bool>> savedStars;  // three flags a level
    int difficulty = 0;
    std::string localeSetting;

    int GetTopLevelNr(const std::string& courseId) const;
    int CountLevelGroupSavedStars(const std::string& courseId) const;
    int GetLevelGroupSavedStars(const std::string& courseId, int levelNr) const;

    FIELDS(topLevel, savedStars, difficulty, localeSetting)
};

}  // namespace Kelvaro
