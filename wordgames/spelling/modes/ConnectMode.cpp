/*
 * Matches words in two columns, where partners carry the same `letter`. Taps arrive through select
 * and drawn lines through joined, and both end in checkIfConnectIsRight, which either counts a
 * fault or closes the pair and leaves a lasting line. While a finger draws, dragged keeps one
 * loose line for each word in drawing_, and letGo removes it. The hints rely on each letter
 * standing once in each column, which trades preserve because they only swap.
 */
#include "wordgames/spelling/modes/ConnectMode.h"

#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ConnectMode);

namespace {

SceneObject* knobOf(const SpellingGameItem& word) { return word.body->child("knob"); }

void erase(const Ref<ConnectLine>& line) {
    if (line) world().destroy(line->object());
}

}  // namespace

int ConnectMode::prepareLevel() {
    words_ = WordTriples(*manager);
    return words_.rounds();
}

// A round

void ConnectMode::ResetGameFields() {
    for (auto& parent : {leftParent, rightParent, connectLines}) parent->clear();
    connectColumn1.clear();
    connectColumn2.clear();
}

int ConnectMode::setUpRound(int roundNumber) {
    const GameplayObjects& set = words_.set();
    // Triple 2 starts at entry 6. The topic is read at that same index, so here the list of names
    // runs parallel to the words, while CatagoryMode reads it by triple.
    const std::size_t first = words_.tripleOf(roundNumber) * WordTriples::wordsPerRound;
    const GameplayObject topic = words_.entry(set.catagoryNames, first);
    connectTypeText->textChar->text = topic.word;
    connectTypeText->spoken = topic.readName;
    connectTypeText->popIn(0);

    auto add = [&](bool isLeft, std::size_t pair) {
        const GameplayObject word = words_.spokenEntry(isLeft ? set.catagoryObjects : set.catagory2Objects,
                                                       first + pair, topic.word + "_");
        SpellingGameItem& item = isLeft ? addItem(*leftTemplate, *leftParent, "left_" + word.word)
                                        : addItem(*rightTemplate, *rightParent, "right_" + word.word);
        // Pair 0 gets A, pair 1 gets B and pair 2 gets C, on both sides.
        item.letter = U'A' + char32_t(pair);
        item.show(word);
        return &item;
    };
    // Shuffling one side is enough to mix the pairs: a left order of 2, 0, 1 puts C, A, B beside
    // A, B, C.
    std::vector<std::size_t> leftOrder{0, 1, 2};
    Random::shuffle(leftOrder);
    for (std::size_t row = 0; row < leftOrder.size(); ++row) {
        connectColumn1.push_back(add(/*isLeft=*/true, leftOrder[row]));
        connectColumn2.push_back(add(/*isLeft=*/false, row));
    }
    return int(leftOrder.size());
}

void ConnectMode::celebrate() {
    hopAll(connectColumn1);
    hopAll(connectColumn2);
}

// Tapping

/// A child taps words to hear them: another one on the same side is no answer, only a new choice.
void ConnectMode::select(SpellingGameItem& item) {
    if (!item.connect || item.isDone()) return;
    if (connectSelectedItem && isOnTheLeft(*connectSelectedItem) != isOnTheLeft(item)) {
        checkIfConnectIsRight(*connectSelectedItem, item);
        return;
    }
    // The former choice on this side is dropped first, so no more than one word is selected.
    // Tapping the selected word again leaves it selected.
    clearSelection();
    connectSelectedItem = &item;
    item.setAsSelected();
}

void ConnectMode::clearSelection() {
    if (const auto item = std::exchange(connectSelectedItem, nullptr)) item->deselect();
}

/// A partner may stand there twice, and then either is right.
bool ConnectMode::isPair(SpellingGameItem& first, SpellingGameItem& second) {
    // The two may come in either order, but a trade must search the column of the word whose
    // letter is to change. If "red" stands on the right as A and as C, joining left A to the
    // second one swaps their letters, and left C then finds its partner in the other "red".
    const bool isFirstLeft = isOnTheLeft(first);
    SpellingGameItem &left = isFirstLeft ? first : second, &right = isFirstLeft ? second : first;
    return left.letter == right.letter || tradeFor(left.letter, right, connectColumn2) ||
           tradeFor(right.letter, left, connectColumn1);
}

bool ConnectMode::checkIfConnectIsRight(SpellingGameItem& first, SpellingGameItem& second) {
    // Right or wrong, the choice is used up, so the next tap starts afresh.
    clearSelection();
    if (!isPair(first, second)) {
        first.wobble();
        second.wobble();
        manager->countFault();
        return false;
    }
    for (SpellingGameItem* word : {&first, &second}) {
        word->acceptsDrag = false;
        // Once a word is done, dragged ignores it, so the line that letGo removes below can't come
        // back under a finger that is still moving.
        word->setAsDone();
        word->hop();
        letGo(*word);  // another finger may still be drawing from it
    }
    addLine(first, &second, lineColor);
    // Pairs are closed here and not through accept, so the count is lowered here, before the check
    // for the win. Every pair counts as a step, even the last: three steps and the win make the
    // four of scoresPerRound.
    --manager->boxesLeft;
    manager->countStep();
    manager->CheckWinConditions();
    return true;
}

// Drawing

ConnectLine& ConnectMode::addLine(const SpellingGameItem& from, const SpellingGameItem* to, Color color) {
    SceneObject& made = lineTemplate->make(connectLines.get());
    made.get<RoundedBox>()->color = color;
    ConnectLine& line = *made.get<ConnectLine>();
    line.from = knobOf(from);
    // Without a second word, the line follows its `end`, which dragged keeps moving.
    line.to = to ? knobOf(*to) : nullptr;
    return line;
}

void ConnectMode::dragged(SpellingGameItem& item, Vec3 point) {
    if (item.isDone()) return;
    // The first movement creates an empty entry and fills it with a line; later ones only move its
    // end. Keys by word let several fingers draw at once.
    Ref<ConnectLine>& line = drawing_[item.id()];
    if (!line) line = &addLine(item, nullptr, drawingColor);
    line->end = point;
}

void ConnectMode::letGo(SpellingGameItem& item) {
    // Does nothing for a word without a line, so it may be called more than once.
    if (const auto entry = drawing_.extract(item.id())) erase(entry.mapped());
}

SpellingGameItem* ConnectMode::targetNear(const SpellingGameItem& item, Vec3 point) const {
    SpellingGameItem* found = nearest(isOnTheLeft(item) ? connectColumn2 : connectColumn1, point);
    // nearest may return a word that is done if the point lies right on it, so that is ruled out
    // here.
    return found && !found->isDone() ? found : nullptr;
}

void ConnectMode::joined(SpellingGameItem& word, SpellingGameItem* other) {
    if (word.isDone()) return;
    if (other) {
        manager->host->narrator->letChimeRing();
        manager->host->narrator->sayNext(other->spoken);
        checkIfConnectIsRight(word, *other);
    } else {
        // A line that ends nowhere counts as a tap. The old choice is cleared first, or select
        // might check this word against one on the other side.
        clearSelection();
        select(word);
    }
}

// Help

std::vector<Narrator::Clip> ConnectMode::task() const { return {connectTypeText->spoken}; }

// Needs a left word that is still open. Its partner is open too, because both words of a pair are
// marked as done together and trades involve only open twins.
ConnectMode::Pair ConnectMode::firstOpenPair() const {
    SpellingGameItem& left =
        **std::ranges::find_if(connectColumn1, [](auto& word) { return !word->isDone(); });
    return {left, **std::ranges::find(connectColumn2, left.letter, [](auto& word) { return word->letter; })};
}

Gesture ConnectMode::nextGesture() const {
    const auto [left, right] = firstOpenPair();
    return {&left.object(), &right.object()};
}

void ConnectMode::giveHint() {
    const auto [left, right] = firstOpenPair();
    // Removes the line of the hint before, so that no more than one is shown.
    erase(hintLine_);
    hintLine_ = &addLine(left, &right, manager->gameStatusUI->hintsColor);
    left.hop();
    right.hop(0.3f);
    manager->host->narrator->sayAfterChime(left.spoken);
    manager->host->narrator->sayNext(right.spoken);
}

}  // namespace Kelvaro
