#pragma once

#include <bitset>
#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/OrderedMap.h"

namespace Kelvaro {

/// Which of a level's three stars were earned.
using LevelStars = std::bitset<3>;

/// The result of one level of a reading course or a picture challenge.
struct JLevelProgress {
    enum class StarType { Star1, Star2, Star3 };

    int star1 = 0, star2 = 0, star3 = 0;  // each 0 or 1
    float time = 0;                       // seconds spent on the level
    int faults = 0;                       // wrong answers
    int rereads = 0;                      // of the instructions
    std::optional<engine::DateTime> lastSaved;

    int GetStarCount() const;
    int GetStarOfType(StarType type) const;
    void SetStarOfType(StarType type, int count);
    void SetLastSaved(std::optional<engine::DateTime> date) { lastSaved = date; }

    // -1, 0 or 1 as this one has fewer, as many or more stars, or is older, as old or newer; without a
    // date it is the oldest. -1 where there is no other.

    int CompareToBetter(const JLevelProgress* other) const;
    int CompareToNewer(const JLevelProgress* other) const;

    /// "l_12"
    static std::string LevelKeyByNr(int levelNr) { return "l_" + std::to_string(levelNr); }
    /// The number at the end of a key.
    static std::optional<int> TryGetLevelNrFromKey(const std::string& key);

    bool operator==(const JLevelProgress&) const = default;

    FIELDS(star1, star2, star3, time, faults, rereads, lastSaved)
};

/// The results of one course, by level key.
using DictionaryJLevelProgress = engine::OrderedMap<JLevelProgress>;

}  // namespace Kelvaro
