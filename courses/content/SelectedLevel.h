#pragma once

#include <optional>
#include <string>

#include "courses/content/KelvaroCourseSO.h"
#include "playerdata/records/JLevelProgress.h"

namespace Kelvaro {

/// The level of a map that is being played, for whoever scores it. Not to be kept across a frame.
struct SelectedLevel {
    std::string mapName;  // what its result is kept under: its course, or a map that has none
    std::string title;    // of that course
    int levelNr;

    /// None while a game is played outside any map.
    static std::optional<SelectedLevel> find();

    /// Of the player in use; none before the level was first finished.
    const JLevelProgress* storedResult() const;
    /// Stores `result` in place of that, opens the next level, leaves word of `starsWon` for the map's
    /// reward, and saves.
    void finish(const JLevelProgress& result, int starsWon) const;
};

}  // namespace Kelvaro
