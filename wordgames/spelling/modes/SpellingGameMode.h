#pragma once

#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "shared/Narrator.h"
#include "wordgames/content/KelvaroReadingLevel.h"
#include "wordgames/host/Furniture.h"
#include "wordgames/host/HelpingHand.h"
#include "wordgames/spelling/SpellingGameItem.h"

namespace Kelvaro {

/// One game of the `SpellingGameManager`. It stands on the object that holds all its things, which is
/// hidden unless it is the one that is played.
class SpellingGameMode : public engine::Component {
public:
    using Items = std::vector<engine::Ref<SpellingGameItem>>;

    Narrator::Clip instruction;
    int secondsPerScore = 20;  // what each of the scorer's rounds may take for the time star
    engine::Ref<SpellingGameManager> manager;

    virtual KelvaroReadingLevelType type() const = 0;
    /// Takes its content from the manager, and gives the number of rounds that this is enough for.
    virtual int prepareLevel() = 0;
    /// Why there are none, where it can tell more than that.
    virtual std::string whyNoRounds() const { return {}; }
    /// How many rounds the scorer counts for each of the game's.
    virtual int scoresPerRound() const { return 1; }

    /// Takes away what the round before has left.
    virtual void ResetGameFields() = 0;
    /// Gives the number of things to be done in it.
    virtual int setUpRound(int roundNumber) = 0;
    /// The round is solved.
    virtual void celebrate() = 0;

    // While a round is open.

    /// What is said of this round, after the instruction.
    virtual std::vector<Narrator::Clip> task() const { return {}; }
    virtual Gesture nextGesture() const = 0;
    virtual void giveHint() = 0;
    /// For what the item counts when it is let go at that point of the world; or none.
    virtual SpellingGameItem* targetNear(const SpellingGameItem& /*item*/, engine::Vec3 /*point*/) const {
        return nullptr;
    }
    virtual bool belongs(SpellingGameItem& tile, const SpellingGameItem& target) {
        return target.acceptsDrag && tile.letter == target.letter;
    }
    /// The tile belongs there, and has been counted.
    virtual void accept(SpellingGameItem& /*tile*/, SpellingGameItem& /*target*/) {}
    virtual void select(SpellingGameItem& /*item*/) {}
    /// A line was drawn from the word to another, or to none.
    virtual void joined(SpellingGameItem& /*word*/, SpellingGameItem* /*other*/) {}

    // At any time.

    virtual void dragged(SpellingGameItem& /*item*/, engine::Vec3 /*point*/) {}
    virtual void letGo(SpellingGameItem& /*item*/) {}

    FIELDS(instruction, secondsPerScore)

protected:
    /// A copy that pops up in a place of its own in a row or column. The place stays when the item leaves,
    /// so that nothing moves away under a finger.
    static SpellingGameItem& addItem(const engine::Template& itemTemplate, engine::SceneObject& parent,
                                     const std::string& name);
    /// The one that the point lies on; else the nearest that still accepts something, unless it is far.
    static SpellingGameItem* nearest(const Items& targets, engine::Vec3 point);
    /// Two that look the same are one to a child. If one of `items` that looks like this one and isn't done
    /// yet has the letter, the two trade theirs.
    static bool tradeFor(char32_t letter, SpellingGameItem& item, const Items& items);
    /// One after the other.
    static void hopAll(const Items& items);
};

}  // namespace Kelvaro
