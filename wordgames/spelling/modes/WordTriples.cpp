/*
 * Deals out the words of a set in triples, so that levels sharing the set start at different
 * places in it. The constructor fixes the number of triples and the starting one; tripleOf and the
 * entry lookups build on these. Without a set count_ stays 0 and so does rounds(), and then
 * neither set() nor tripleOf, which divides by count_, may be called.
 */
#include "wordgames/spelling/modes/WordTriples.h"

#include "engine/text/Characters.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

WordTriples::WordTriples(SpellingGameManager& manager) : manager_(&manager) {
    if (!manager.wordItemsCatagory) return;
    // Lists of 20 and 14 words give 14 / 3 = 4 triples; what is left over isn't played. Level 2
    // then starts at 3 * 2 = 6, and its rounds play triples 2, 3 and 0.
    count_ = std::min(set().catagoryObjects.size(), set().catagory2Objects.size()) / wordsPerRound;
    const bool isInOrder = manager.level && manager.level->useQuestionsInOrder;
    first_ = isInOrder ? 0 : mostRounds * std::size_t(manager.levelNr);
}

const GameplayObjects& WordTriples::set() const { return *manager_->wordItemsCatagory; }

GameplayObject WordTriples::entry(const GameplayObjects::Texts& list, std::size_t index) const {
    if (index >= list.size()) return {};
    const GameplayObject* known = set().find(list[index]);
    // A word that the set has no object for still comes back, as bare text.
    return known ? *known : GameplayObject{list[index]};
}

GameplayObject WordTriples::spokenEntry(const GameplayObjects::Texts& list, std::size_t index,
                                        const std::string& prefix) const {
    // Only readName is replaced, and only if the bank has the clip; otherwise the entry keeps its
    // own sound. Prefix and word are put in lower case, the bank's name is not.
    GameplayObject found = entry(list, index);
    if (const auto bank = manager_->dataSoundsSO)
        if (auto clip = bank->findAudioClip(bank->fileName + "_" + engine::lowerCase(prefix + found.word)))
            found.readName = std::move(clip);
    return found;
}

}  // namespace Kelvaro
