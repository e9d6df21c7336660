/*
 * Takes a snapshot of a player's stars, items, keys and tokens, and names the first thing that a
 * later snapshot lacks. Gains are no difference.
 */
#pragma once

#include <map>
#include <string>

#include "playerdata/UserManagerScript.h"

/// What a player has gained, and may not lose.
struct Belongings {
    std::map<std::string, int> stars;  // by course and level
    std::vector<std::string> items, keys;
    int tokens = 0;  // those spent too

    static Belongings of(const Kelvaro::PData& player) {
        // Spent tokens are added, so that a purchase is no loss: 30 held and 20 spent make 50, as
        // do 20 and 30.
        Belongings all{.items = player.boughtKelvaroStoreItems,
                       .keys = player.collectedKeys,
                       .tokens = player.kelvaroTokens + player.kelvaroTokensSpent};
        for (const auto& [course, results] : player.jLevelProgresses)
            for (const auto& [level, result] : results)
                all.stars[course + " " + level] = result.GetStarCount();
        // Keyed by the course alone, whereas the results above have the level after a space.
        for (const auto& [course, flags] : player.savedStars)
            all.stars[course] = int(std::ranges::count(flags, true));
        return all;
    }

    /// What of it is missing later on; empty: nothing.
    std::string lackingIn(const Belongings& later) const {
        // A level that is missing counts as lost, like one with fewer stars.
        for (const auto& [level, count] : stars)
            if (const auto now = later.stars.find(level); now == later.stars.end() || now->second < count)
                return "stars of " + level;
        for (const auto& item : items)
            if (!engine::contains(later.items, item)) return "the item " + item;
        for (const auto& key : keys)
            if (!engine::contains(later.keys, key)) return "the key " + key;
        return later.tokens < tokens ? fmt::format("{} tokens", tokens - later.tokens) : "";
    }
};
