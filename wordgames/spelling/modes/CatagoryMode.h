/*
 * Handles the drag of a tile in three stages: targetNear finds a heading, belongs judges it, and
 * accept settles the tile there. Hints and gestures draw on unsorted(), which filters tiles_
 * afresh at each call, so there is no second list to keep in step.
 */
#pragma once

#include "wordgames/spelling/modes/SpellingGameMode.h"
#include "wordgames/spelling/modes/WordTriples.h"

namespace Kelvaro {

/// Six word tiles and two headings: the child drags each tile to the heading that it belongs to.
class CatagoryMode : public SpellingGameMode {
public:
    engine::Ref<SpellingGameItem> catagoryA, catagoryB;
    engine::Ref<engine::SceneObject> availableLettersParent;  // the row of tiles
    std::shared_ptr<engine::Template> charTemplate;
    Narrator::Clip orClip;  // said between the two headings

    KelvaroReadingLevelType type() const override { return KelvaroReadingLevelType::CatagoryGame; }
    int prepareLevel() override;
    int scoresPerRound() const override { return 2 * WordTriples::wordsPerRound; }
    void ResetGameFields() override;
    int setUpRound(int roundNumber) override;
    void celebrate() override { hopAll(tiles_); }
    std::vector<Narrator::Clip> task() const override;
    // Needs at least one tile that isn't sorted yet, as front() of an empty list is undefined.
    Gesture nextGesture() const override { return gestureFor(*unsorted().front()); }
    void giveHint() override;
    // Offers a heading whether or not it is the right one; belongs decides that.
    SpellingGameItem* targetNear(const SpellingGameItem&, engine::Vec3 point) const override {
        return nearest({catagoryA, catagoryB}, point);
    }
    bool belongs(SpellingGameItem& tile, const SpellingGameItem& target) override;
    void accept(SpellingGameItem& tile, SpellingGameItem& target) override;

    MORE_FIELDS(SpellingGameMode, catagoryA, catagoryB, availableLettersParent, charTemplate, orClip)

private:
    void showHeadings(std::size_t triple);
    void addTiles(std::size_t triple);
    Items unsorted() const;
    SpellingGameItem& headingOf(const SpellingGameItem& tile) const;
    Gesture gestureFor(const SpellingGameItem& tile) const;

    WordTriples words_;
    // Sorted tiles stay in here too, for celebrate and for ResetGameFields.
    Items tiles_;
};

}  // namespace Kelvaro
