#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace Kelvaro {

/// What a child has made and no record holds: paintings, pictures, recordings, unsaved tunes. Whoever keeps
/// such files tells here, once, how they follow their child. `WhoPlays::maker` says whose a thing is.
///
///     const Belongings paintings({.list = listPaintings, .copy = copyPaintings, .remove = removePaintings});
class Belongings {
public:
    /// Each has its name, a tab, and a mark that tells its content from any other, as `Files::listStates`
    /// gives it. So what is merely written again is the same thing, and what was changed is a new one.
    using Things = std::set<std::string>;

    struct Keeper {
        std::function<Things(const std::string& maker)> list;
        /// Those of the maker's things that are still as they are listed.
        std::function<void(const std::string& maker, const std::string& successor, const Things& listed)>
            copy;
        std::function<void(const std::string& maker, const Things& listed)> remove;
        /// For what an earlier version named otherwise: by the device's own ids of account and player.
        std::function<void(const std::string& formerName, const std::string& maker)> rename;
    };

    explicit Belongings(Keeper keeper) { keepers().push_back(std::move(keeper)); }

    static Things list(const std::string& maker);
    /// For who goes on as another player. What that one has already stays.
    static void copy(const std::string& maker, const std::string& successor, const Things& listed);
    static void remove(const std::string& maker, const Things& listed);
    static void remove(const std::string& maker) { remove(maker, list(maker)); }
    static void rename(const std::string& formerName, const std::string& maker);

    static std::string nameOf(const std::string& thing) { return thing.substr(0, thing.find('\t')); }

private:
    static std::vector<Keeper>& keepers();
};

}  // namespace Kelvaro
