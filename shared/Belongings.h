#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Kelvaro {

/// What a child has made and no record holds: paintings, pictures, recordings. Whoever keeps such files tells
/// here, once, how they follow their child. An empty id is the child who plays without an account.
///
///     const Belongings paintings({.copy = copyPaintings, .remove = removePaintings});
class Belongings {
public:
    struct Keeper {
        std::function<void(const std::string& playerId, const std::string& successor)> copy;
        std::function<void(const std::string& playerId)> remove;
    };

    explicit Belongings(Keeper keeper) { keepers().push_back(std::move(keeper)); }

    /// For who goes on as another player.
    static void copy(const std::string& playerId, const std::string& successor) {
        for (const Keeper& keeper : keepers()) keeper.copy(playerId, successor);
    }
    static void remove(const std::string& playerId) {
        for (const Keeper& keeper : keepers()) keeper.remove(playerId);
    }

private:
    static std::vector<Keeper>& keepers() {
        static std::vector<Keeper> all;
        return all;
    }
};

}  // namespace Kelvaro
