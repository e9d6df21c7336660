#pragma once

#include <optional>
#include <string>

#include "courses/content/KelvaroCourseSO.h"
#include "playerdata/records/JLevelProgress.h"
#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// The level of a map that is being played, and the one place where what it earns is kept. Whoever scores a
/// game tells it at the answer that decides, so nothing is lost however the game is left. Not to be kept
/// across a frame.
struct SelectedLevel {
    std::string mapName;  // what its result is kept under: its course, or a map that has none
    std::string title;    // of that course
    int levelNr;
    bool isPaidAtOnce;  // else the tokens wait for the map

    /// None while a game is played outside any map.
    static std::optional<SelectedLevel> find();

    // Of a word game or a picture challenge, once in a play.

    /// Of the player in use; none before the level was first finished.
    const JLevelProgress* storedResult() const;
    /// Stores `result` in place of that, opens the next level, leaves word of `starsWon` for the map's
    /// reward, and saves.
    void finish(const JLevelProgress& result, int starsWon) const;

    // Of a music game, star by star.

    /// What its scorer holds for as long as one play lasts.
    struct Play {
        bool isNew = false, isRewarded = false;
    };
    /// There are so many stars by now. Keeps those that are new, leaves word of them too, and opens the next
    /// level if this was the highest.
    void keepStars(int stars, Play& play) const;
};

}  // namespace Kelvaro
