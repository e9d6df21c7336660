/*
 * Keeps a user's stars and statistics for each kind of level and sums them up. Two tables of
 * member pointers lead from a kind to its field, so the three kinds share the same code. starsOf
 * and statisticsOf give empty values for an index out of range, and noteResult grows the arrays
 * before it writes. Both star counts also store their result in totalStarCount, which holds the
 * one asked for last.
 */
#include "challenges/records/JUser.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Kelvaro {

using namespace engine;

namespace {

// Indexed by kind, so the order here and in the table below must follow the LevelKind numbers.
constexpr std::array starsByKind{&JUserCollectedStars::gameMode1Stars, &JUserCollectedStars::gameMode2Stars,
                                 &JUserCollectedStars::gameMode3Stars};
constexpr std::array statisticsByKind{&JUser::jUserVariables, &JUser::jUserVariablesLevelType2,
                                      &JUser::jUserVariablesLevelType3};

// The count is signed too, so a negative index fails instead of turning into a huge one.
bool isBelow(int index, std::ptrdiff_t count) { return index >= 0 && index < count; }

/// A file may hold any numbers.
int sumOfStars(const JUser& user, std::initializer_list<int> kinds) {
    std::int64_t sum = 0;
    for (int kind : kinds)
        for (int levelNr = 0; levelNr < std::ssize(user.starsCollected); ++levelNr)
            for (int star : user.starsOf(kind, levelNr)) sum += star;
    // Summed in 64 bits, then fitted: a negative total becomes 0 and one too large becomes the
    // highest int.
    return int(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max()));
}

}  // namespace

void JUser::initUserArrays() {
    // Wipes what was there, unlike updateAndFixUserArrays.
    starsCollected.assign(levelCount, {});
    for (auto statistics : statisticsByKind) (this->*statistics).assign(levelCount, {});
}

void JUser::updateAndFixUserID() {
    if (userID.empty()) userID = createUuid();
}

void JUser::updateAndFixUserArrays() {
    // Only adds empty levels at the end; those beyond levelCount stay.
    const auto grow = [](auto& levels) { levels.resize(std::max<std::size_t>(levels.size(), levelCount)); };
    grow(starsCollected);
    for (auto statistics : statisticsByKind) grow(this->*statistics);
}

int JUser::getUserStarCount() {
    return totalStarCount =
               sumOfStars(*this, {LevelKind::instructions, LevelKind::questions, LevelKind::wordBook});
}

int JUser::getUserStarCountForGameMode(int gameMode) {
    return totalStarCount = sumOfStars(*this, {gameMode});
}

int JUser::getUserLevelProgress(int forLevelType) const {
    if (!isBelow(forLevelType, LevelKind::count)) return 0;
    const auto& levels = this->*statisticsByKind[forLevelType];
    // Times of 12, 30, 0 and 45 give 2, the first level without time. If all levels have time the
    // result is 0, as for a new user.
    const auto first = std::ranges::find_if_not(levels, [](auto& level) { return level.timeInLevel > 0; });
    return first == levels.end() ? 0 : int(first - levels.begin());
}

JUser::Stars JUser::starsOf(int kind, int levelNr) const {
    if (!isBelow(kind, LevelKind::count) || !isBelow(levelNr, std::ssize(starsCollected))) return {};
    return starsCollected[levelNr].*starsByKind[kind];
}

JUserVariable JUser::statisticsOf(int kind, int levelNr) const {
    if (!isBelow(kind, LevelKind::count)) return {};
    const auto& levels = this->*statisticsByKind[kind];
    return isBelow(levelNr, std::ssize(levels)) ? levels[levelNr] : JUserVariable();
}

void JUser::noteResult(int kind, int levelNr, const Stars& stars, const JUserVariable& statistics) {
    if (!isBelow(kind, LevelKind::count) || !isBelow(levelNr, levelCount)) return;
    // The check above is against levelCount, so shorter arrays must grow before they are indexed.
    updateAndFixUserArrays();
    Stars& kept = starsCollected[levelNr].*starsByKind[kind];
    // The better number stays at each place, while the statistics are replaced: kept 1, 3 and new
    // 2, 2 make 2, 3.
    for (std::size_t i = 0; i < kept.size(); ++i) kept[i] = std::max(kept[i], stars[i]);
    (this->*statisticsByKind[kind])[levelNr] = statistics;
}

void JUser::forgetResult(int kind, int levelNr) {
    // A level past the end has nothing to forget, so the arrays aren't grown for it.
    if (isBelow(levelNr, std::ssize(starsCollected))) starsCollected[levelNr].*starsByKind[kind] = {};
    if (auto& levels = this->*statisticsByKind[kind]; isBelow(levelNr, std::ssize(levels)))
        levels[levelNr] = {};
}

}  // namespace Kelvaro
