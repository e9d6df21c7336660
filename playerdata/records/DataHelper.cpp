#include "playerdata/records/DataHelper.h"

namespace Kelvaro::Util {

namespace {

// Each of these folds the remote value into the local one and tells of a change.

template <class T, class Merge>
bool mergeTables(engine::OrderedMap<T>& local, const engine::OrderedMap<T>& remote, Merge mergeFunc) {
    bool changed = false;
    for (auto& [key, value] : remote) {
        if (T* own = local.get(key)) {
            changed |= mergeFunc(*own, value);
        } else {
            local[key] = value;
            changed = true;
        }
    }
    return changed;
}

/// A star that was earned in either stays. All else is that of the better one, or of the newer among equals.
bool mergeResult(JLevelProgress& local, const JLevelProgress& remote) {
    const int byStars = local.CompareToBetter(&remote);
    const bool isWorse = byStars < 0 || (byStars == 0 && local.CompareToNewer(&remote) < 0);
    JLevelProgress merged = isWorse ? remote : local;
    for (const auto star : {&JLevelProgress::star1, &JLevelProgress::star2, &JLevelProgress::star3})
        merged.*star = std::max(local.*star, remote.*star);
    const bool hasChanged = merged != local;
    local = merged;
    return hasChanged;
}

bool mergeJLevelProgress(DictionaryJLevelProgress& local, const DictionaryJLevelProgress& remote) {
    return mergeTables(local, remote, mergeResult);
}

bool mergeSavedStars(std::vector<bool>& local, const std::vector<bool>& remote) {
    local.resize(std::max(local.size(), remote.size()));
    bool changed = false;
    for (std::size_t i = 0; i < remote.size(); ++i)
        if (remote[i] && !local[i]) changed = local[i] = true;
    return changed;
}

/// It tells of a change also where the remote copy is the one that is behind.
bool mergeTopLevel(int& local, int remote) { return std::exchange(local, std::max(local, remote)) != remote; }

}  // namespace

bool DataHelper::MergeBestPlayerData(Gains& own, const Gains& other) {
    const bool hasResults = mergeTables(own.jLevelProgresses, other.jLevelProgresses, mergeJLevelProgress);
    const bool hasStars = mergeTables(own.savedStars, other.savedStars, mergeSavedStars);
    const bool hasLevels = mergeTables(own.topLevel, other.topLevel, mergeTopLevel);
    return hasResults || hasStars || hasLevels;
}

}  // namespace Kelvaro::Util
