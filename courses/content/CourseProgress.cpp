/*
 * Works out stars, played levels and keys from a course and the player's record, anew at each
 * call. The constructor brings the levels into one list, whose positions are the level numbers in
 * the record. The check for gates makes a progress for each gate that comes before a course and
 * asks it for its keys.
 */
#include "courses/content/CourseProgress.h"

#include "app/GameManagerScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

namespace {

constexpr int days = 3;  // of a course whose levels are played once on each

bool givesStars(const engine::Ref<KelvaroLevelSO>& level) { return level && level->givesStars(); }

/// In the order of their numbers, which run on from one category to the next.
KelvaroCourseSO::Levels levelsOf(const KelvaroCourseSO& course) {
    if (!course.levels.empty()) return course.levels;
    KelvaroCourseSO::Levels all;
    // With 4 instrument and 3 rhythm levels, the first melody level is number 7. Another order
    // here would match stars to the wrong levels.
    for (const auto* list :
         {&course.instrumentLevels, &course.rhythmLevels, &course.melodyLevels, &course.pianoLevels})
        all.insert(all.end(), list->begin(), list->end());
    return all;
}

}  // namespace

// Keeps references to both, so course and player must outlive it.
CourseProgress::CourseProgress(const KelvaroCourseSO& course, const PData& player)
    : course_(course), player_(player), levels_(levelsOf(course)) {}

int CourseProgress::earnedStars() const {
    const int levelCount = int(levels_.size()) * (course_.sameLevelsAllDays ? days : 1);
    int earned = 0;
    for (int levelNr = 0; levelNr < levelCount; ++levelNr) earned += int(stars(levelNr).count());
    // The sum takes in levels that give no stars, which the possible ones leave out; the cap keeps
    // the share from passing 1.
    return std::min(earned, possibleStars());
}

int CourseProgress::possibleStars() const {
    const int levelCount = int(std::ranges::count_if(levels_, givesStars));
    return starsPerLevel * levelCount * (course_.sameLevelsAllDays ? days : 1);
}

float CourseProgress::share() const {
    const int possible = possibleStars();
    return possible > 0 ? float(earnedStars()) / float(possible) : 0;
}

std::string CourseProgress::starsText() const {
    return std::to_string(earnedStars()) + "/" + std::to_string(possibleStars());
}

bool CourseProgress::hasPlayed(int levelNr) const {
    if (player_.TryGetJLevelProgress(course_.iD(), levelNr) || stars(levelNr).any()) return true;
    // A music level that brought no star leaves no trace but the way that it opened. In categories that way
    // says nothing, as they are played side by side.
    if (levelNr < 0 || levelNr >= std::ssize(course_.levels) || !levels_[levelNr]) return false;
    // One that keeps its result would have been found above. With a top level of 5, numbers 0 to 4
    // count as played.
    return !levels_[levelNr]->keepsResult() && levelNr < player_.GetTopLevelNr(course_.iD());
}

std::optional<int> CourseProgress::firstLevelToPlay() const {
    for (int levelNr = 0; levelNr < int(levels_.size()); ++levelNr)
        if (givesStars(levels_[levelNr]) && !hasPlayed(levelNr)) return levelNr;
    return std::nullopt;
}

bool CourseProgress::hasAllKeys() const {
    // An entry that is none asks for no key, and a gate without levels is open.
    return std::ranges::all_of(levels_,
                               [&](const auto& key) { return !key || player_.HasCollectedKey(key->keyID); });
}

bool areGatesIgnored(const UserManagerScript& user) {
    return GameManagerScript::_openMode || (user.IsSchoolAccount() && user.IsGuestPlayer());
}

bool isBehindClosedGate(const KelvaroCourseSO& course,
                        const std::vector<engine::Ref<KelvaroCourseSO>>& coursesAndGates,
                        const UserManagerScript& user) {
    if (areGatesIgnored(user)) return false;
    bool isPastClosedGate = false;
    for (const auto& entry : coursesAndGates) {
        // Asked before the entry's own keys, so a gate doesn't stand behind itself. One closed
        // gate is enough for all that follows it, even past an open one.
        if (entry.get() == &course) return isPastClosedGate;
        if (entry && entry->isACourseLock && !CourseProgress(*entry, user.pdata()).hasAllKeys())
            isPastClosedGate = true;
    }
    // A course that isn't in the list is behind no gate.
    return false;
}

}  // namespace Kelvaro
