#pragma once

#include <string>

#include "wordgames/content/GameplayObjects.h"

namespace Kelvaro {

class SpellingGameManager;

/// A level's share of a set to sort or to connect: three words from each of the set's two lists for
/// each of three rounds. Levels that share a set follow one another in it, and take it round again.
class WordTriples {
public:
    static constexpr std::size_t wordsPerRound = 3, mostRounds = 3;

    WordTriples() = default;
    explicit WordTriples(SpellingGameManager& manager);

    int rounds() const { return int(std::min(count_, mostRounds)); }
    /// Which of the set's triples that round plays, from 0.
    std::size_t tripleOf(int roundNumber) const { return (first_ + std::size_t(roundNumber)) % count_; }
    const GameplayObjects& set() const;

    /// That entry of one of the set's lists, with its picture and sound; empty where the list is too short.
    GameplayObject entry(const GameplayObjects::Texts& list, std::size_t index) const;
    /// The same, but the level's speech bank is asked first, for "<bank>_<prefix><word>".
    GameplayObject spokenEntry(const GameplayObjects::Texts& list, std::size_t index,
                               const std::string& prefix = {}) const;

private:
    engine::Ref<SpellingGameManager> manager_;
    std::size_t count_ = 0, first_ = 0;  // of triples
};

}  // namespace Kelvaro
