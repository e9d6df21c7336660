/*
 * Answers questions about a player's progress without changing it; a course that isn't stored
 * yields 0 and gets no entry.
 */
#include "playerdata/PData.h"

#include <algorithm>

namespace Kelvaro {

int PData::GetTopLevelNr(const std::string& courseId) const {
    const auto found = topLevel.find(courseId);
    return found == topLevel.end() ? 0 : found->second;
}

int PData::CountLevelGroupSavedStars(const std::string& courseId) const {
    const auto found = savedStars.find(courseId);
    return found == savedStars.end() ? 0 : int(std::count(found->second.begin(), found->second.end(), true));
}

int PData::GetLevelGroupSavedStars(const std::string& courseId, int levelNr) const {
    const auto found = savedStars.find(courseId);
    if (found == savedStars.end() || levelNr < 0) return 0;
    const std::vector<bool>& flags = found->second;
    // Levels count from 0, so level 2 has the flags 6 to 8. Both ends stop at the stored size: of
    // 7 flags, level 2 counts only flag 6 and level 3 none.
    const std::size_t first = std::min(flags.size(), std::size_t(levelNr) * 3);
    const std::size_t end = std::min(flags.size(), first + 3);
    return int(std::count(flags.begin() + long(first), flags.begin() + long(end), true));
}

}  // namespace Kelvaro
