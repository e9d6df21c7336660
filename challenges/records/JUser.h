#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Secure.h"

namespace Kelvaro {

/// The three ways in which a picture is played. Files and scenes know them by number.
struct LevelKind {
    enum : int { instructions = 0, questions = 1, wordBook = 2, count = 3 };
};

struct JUserCollectedStars {
    using Stars = std::array<int, 3>;  // 1: earned

    Stars gameMode1Stars{}, gameMode2Stars{}, gameMode3Stars{};

    bool operator==(const JUserCollectedStars&) const = default;
};

struct JUserVariable {
    float timeInLevel = 0;  // seconds; above 0: the level was played
    int faultsInLevel = 0, reReadsInLevel = 0;

    bool operator==(const JUserVariable&) const = default;
};

/// A child's profile for the picture challenges. Levels count from 0; a level or kind that it has no
/// record of reads as zeros.
struct JUser {
    using Stars = JUserCollectedStars::Stars;
    static constexpr int levelCount = 50;

    std::string userID = engine::createUuid();
    std::string userName;   // also names its folder
    int userProfileNr = 0;  // the face, and the hair that goes with it
    int skinSelection = 0;
    std::array<float, 4> hairColor{};
    int totalStarCount = 0;  // what was counted last
    std::vector<JUserCollectedStars> starsCollected;
    std::vector<JUserVariable> jUserVariables, jUserVariablesLevelType2, jUserVariablesLevelType3;

    void initUserArrays();
    void updateAndFixUserID();
    /// Older files have fewer levels.
    void updateAndFixUserArrays();

    int getUserStarCount();
    int getUserStarCountForGameMode(int gameMode);
    /// The first level that wasn't played; 0 where there is none.
    int getUserLevelProgress(int forLevelType) const;

    Stars starsOf(int kind, int levelNr) const;
    JUserVariable statisticsOf(int kind, int levelNr) const;
    /// An earned star stays; the figures are those of the latest play.
    void noteResult(int kind, int levelNr, const Stars& stars, const JUserVariable& statistics);

    void forgetResult(int kind, int levelNr);

    bool operator==(const JUser&) const = default;
};

}  // namespace Kelvaro
