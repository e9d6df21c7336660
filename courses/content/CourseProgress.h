#pragma once

#include <optional>
#include <string>
#include <vector>

#include "courses/content/KelvaroCourseSO.h"
#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// How far a player has come in a course. Nodes, cards, locks, trophies and diplomas all ask here, so
/// they agree whichever record a level writes. Made where it is needed, and not kept:
///
///     const CourseProgress progress(course, user.pdata());
class CourseProgress {
public:
    static constexpr int starsPerLevel = int(LevelStars().size());

    CourseProgress(const KelvaroCourseSO& course, const PData& player);

    /// Which of the level's three stars were earned.
    LevelStars stars(int levelNr) const { return player_.GetLevelStars(course_.iD(), levelNr); }
    int earnedStars() const;
    int possibleStars() const;
    bool hasAllStars() const { return possibleStars() > 0 && earnedStars() == possibleStars(); }
    /// Of the possible stars, 0 to 1.
    float share() const;
    /// "17/24"
    std::string starsText() const;

    /// It was played to its end, with or without a star.
    bool hasPlayed(int levelNr) const;
    /// The first level that is played for stars and wasn't yet; none in a finished course.
    std::optional<int> firstLevelToPlay() const;
    bool isFinished() const { return !firstLevelToPlay(); }

    /// Of a gate: the player holds all its keys.
    bool hasAllKeys() const;

private:
    const KelvaroCourseSO& course_;
    const PData& player_;
    KelvaroCourseSO::Levels levels_;
};

/// Gates are there for everybody but a school's guests, and developers who have opened everything.
bool areGatesIgnored(const UserManagerScript& user);
/// Whether a gate that the player in use can't pass stands before the course in the list.
bool isBehindClosedGate(const KelvaroCourseSO& course,
                        const std::vector<engine::Ref<KelvaroCourseSO>>& coursesAndGates,
                        const UserManagerScript& user);

}  // namespace Kelvaro
