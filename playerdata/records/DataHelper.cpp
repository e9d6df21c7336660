#include "playerdata/records/DataHelper.h"

#include <set>

#include "engine/core/Log.h"

namespace Kelvaro::Util {

using engine::logInfo;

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

// These two tell of a change also where the remote copy is the one that is behind.

bool mergeTopLevel(int& local, int remote) { return std::exchange(local, std::max(local, remote)) != remote; }

/// The cloud keeps no empty list, so an empty one says nothing.
bool MergeStringList(PData::Ids& local, const PData::Ids& remote) {
    std::set<std::string> known(local.begin(), local.end());
    if (remote.empty() || known == std::set(remote.begin(), remote.end())) return false;
    for (const std::string& id : remote)
        if (known.insert(id).second) local.push_back(id);
    return true;
}

bool mergeProgress(PData& local, const PData& remote) {
    bool changed = mergeTables(local.jLevelProgresses, remote.jLevelProgresses, mergeJLevelProgress);
    if (changed) logInfo("DataHelper.MergeBestPlayerDataProgress - MergeStringArrayDict changed");
    if (mergeTables(local.savedStars, remote.savedStars, mergeSavedStars)) {
        logInfo("DataHelper.MergeBestPlayerDataProgressSavedStarsBool - MergeStringArrayDict changed");
        changed = true;
    }
    local.GetTotalStars();
    changed |= MergeStringList(local.animatedKeys, remote.animatedKeys);
    changed |= MergeStringList(local.collectedKeys, remote.collectedKeys);
    changed |= mergeTables(local.topLevel, remote.topLevel, mergeTopLevel);
    return changed;
}

}  // namespace

bool DataHelper::MergeBestPlayerData(PData& _cpdata, const PData& remotePlayerData,
                                     SaveCallOrigin saveCallOrigin, bool skipMerge) {
    using enum SaveCallOrigin;
    logInfo("DataHelper.MergeBestPlayerData: {0}", saveCallOrigin);
    const bool isAboutProgress = saveCallOrigin == PlayerData || saveCallOrigin == PlayerProgress ||
                                 saveCallOrigin == AllData || saveCallOrigin == RemoteDataChanged;
    return isAboutProgress && MergeBestPlayerDataProgress(_cpdata, remotePlayerData, skipMerge);
}

bool DataHelper::MergeBestPlayerDataProgress(PData& _cpdata, const PData& remotePlayerData, bool skipMerge) {
    if (!skipMerge) return mergeProgress(_cpdata, remotePlayerData);
    PData trial = _cpdata;
    return mergeProgress(trial, remotePlayerData);
}

}  // namespace Kelvaro::Util
