/*
 * Passes each request about a maker's things to all registered keepers, merging what they list
 * into one set.
 */
#include "shared/Belongings.h"

#include "engine/files/Files.h"

namespace Kelvaro {

// Built on first use, so that keepers that are globals in other files can register in whatever
// order those files are initialised.
std::vector<Belongings::Keeper>& Belongings::keepers() {
    static std::vector<Keeper> all;
    return all;
}

Belongings::Things Belongings::list(const std::string& maker) {
    Things all;
    for (const Keeper& keeper : keepers()) all.merge(keeper.list(maker));
    return all;
}

void Belongings::copy(const std::string& maker, const std::string& successor, const Things& listed) {
    engine::files().finishWrites();
    for (const Keeper& keeper : keepers()) keeper.copy(maker, successor, listed);
}

void Belongings::remove(const std::string& maker, const Things& listed) {
    engine::files().finishWrites();  // or something that is being written would go as what it was before
    for (const Keeper& keeper : keepers()) keeper.remove(maker, listed);
}

void Belongings::rename(const std::string& formerName, const std::string& maker) {
    // `rename` is optional; calling an empty function would throw.
    for (const Keeper& keeper : keepers())
        if (keeper.rename) keeper.rename(formerName, maker);
}

}  // namespace Kelvaro
