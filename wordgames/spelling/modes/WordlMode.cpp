/*
 * Plays a word puzzle in which each row of boxes is one round. prepareLevel checks the answer and
 * builds boxes, keys and clue; setUpRound then opens one row. Taps, drags and typed letters all
 * end in accept, which fills a box and calls checkRow; a full row is judged, colours its boxes and
 * keys, and ends the round or the level. Letters are compared in lower case throughout and only
 * shown in upper case. keyMarks_ outlives the rows and holds the best that is known of each
 * letter, for the key colours and the hints.
 */
#include "wordgames/spelling/modes/WordlMode.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/text/Characters.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Focus.h"
#include "wordgames/behaviours/TweenOnlyClick.h"
#include "wordgames/content/LevelChoice.h"
#include "wordgames/spelling/SpellingGameManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordlMode);

namespace {

bool isEmptyBox(const Ref<SpellingGameItem>& box) { return box->letter == 0; }

}  // namespace

// The level

int WordlMode::prepareLevel() {
    // Each return of 0 comes before anything is built, so an unplayable level leaves no boxes or
    // keys behind.
    const KelvaroReadingLevel* level = manager->level.get();
    if (!level || !level->wordSoupData || level->wordSoupData->wordlist.empty()) return 0;
    const auto& answers = level->wordSoupData->wordlist;
    const std::string answer = lowerCase(answers[firstEntryOfLevel(manager->levelNr, 1, answers.size())]);
    const std::u32string letters = charactersOf(level->icelandic ? keyLettersIsl : keyLetters);
    wordToSpell = charactersOf(answer);
    // Every letter of the answer needs a key: nextGesture looks up its first letter with keys_.at,
    // which throws if there is none.
    if (wordToSpell.size() != letterCount || wordToSpell.find_first_not_of(letters) != letters.npos) return 0;
    addBoxes();
    addKeys(letters);
    showClue(answer);
    return rowCount;
}

void WordlMode::addBoxes() {
    // Boxes are made row by row, and setUpRound depends on that order. Box 7 is guess_1_2, the
    // third box of the second row.
    for (int i = 0; i < rowCount * letterCount; ++i) {
        SpellingGameItem& box = *boxTemplate->make(activeWordsWordl.get()).get<SpellingGameItem>();
        box.object().name = fmt::format("guess_{}_{}", i / letterCount, i % letterCount);
        box.foreGroundImage->color = darkGrayColor;
        box.get<CanvasGroup>()->alpha = 0.25f;
        box.popIn(0.015f * float(i));
        boxes_.push_back(&box);
    }
}

void WordlMode::addKeys(const std::u32string& letters) {
    for (const char32_t letter : letters) {
        SpellingGameItem& key = addItem(*keyTemplate, *availableLettersWordl, "key_" + toText(letter));
        key.letter = letter;
        key.textChar->text = toText(letter);
        key.spoken = spokenLetter(letter);
        keys_[letter] = &key;
    }
}

void WordlMode::showClue(const std::string& answer) {
    const auto& known = manager->level->spellingObjects;
    const GameplayObject* clue = known ? known->find(answer) : nullptr;
    // The item is filled even if the level has no picture, and then hidden: showAnswer and task
    // need its text and sound in any case.
    displayImage->show(clue ? *clue : GameplayObject{answer, nullptr, nullptr});
    displayImage->object().setActive(clue != nullptr);
}

void WordlMode::showAnswer() {
    displayImage->object().show();
    displayImage->textChar->object().show();
    displayImage->wobble();
    manager->host->narrator->sayNext(displayImage->spoken);
}

// A row

int WordlMode::setUpRound(int roundNumber) {
    // Cuts the open row out of boxes_: round 2 takes boxes 10 to 14.
    const auto first = boxes_.begin() + roundNumber * letterCount;
    row_.assign(first, first + letterCount);
    for (auto& box : row_) box->get<CanvasGroup>()->alpha = 1;
    // The gauges leave room for the rounds that an unsolved puzzle adds.
    manager->gameStatusUI->expectRounds(rowCount + letterCount);
    return letterCount;
}

void WordlMode::select(SpellingGameItem& item) {
    // A tile that can be dragged is a key and adds its letter. Any other is a box, which is
    // emptied if it belongs to the open row; boxes of other rows are left alone.
    if (item.canDrag)
        addSpellingGameItem(item);
    else if (std::ranges::find(row_, &item, &Ref<SpellingGameItem>::get) != row_.end())
        removeSpellingGameItem(item);
}

// Fills the leftmost empty box. There has to be one, as the result of the search is used
// unchecked.
void WordlMode::addSpellingGameItem(SpellingGameItem& key) {
    accept(key, **std::ranges::find_if(row_, isEmptyBox));
}

// Shared by drops, taps and typing. A box that is already filled takes the new letter in place of
// the old one.
void WordlMode::accept(SpellingGameItem& tile, SpellingGameItem& target) {
    target.letter = tile.letter;
    target.textChar->text = upperCase(tile.text());
    target.foreGroundImage->color = Color::white();
    target.get<TweenOnlyClick>()->PlayAnimation();
    checkRow();
}

// boxesLeft isn't touched here; checkRow counts the empty boxes afresh at the next letter.
void WordlMode::removeSpellingGameItem(SpellingGameItem& box) {
    box.letter = 0;
    box.textChar->text.clear();
    box.foreGroundImage->color = darkGrayColor;
}

void WordlMode::onDisable() { textWish_.set(false); }

/// A key that is held down gives its letter once. Between two rows the keys do nothing, and look so.
void WordlMode::onFrame() {
    availableLettersWordl->get<CanvasGroup>()->alpha = manager->isRoundOpen() ? 1 : 0.4f;
    // Carries over from a key press to the text events that follow it in the same frame, so that
    // the text of a held key is dropped too.
    bool isRepeat = false;
    for (const InputEvent& event : input().events()) {
        if (const auto* pressed = std::get_if<KeyPressed>(&event)) {
            const KeyStroke& stroke = pressed->stroke;
            isRepeat = stroke.isRepeat;
            if (stroke.key == "backspace" && !isRepeat) takeBackTyped();
            type(textWish_.setBy(stroke));
        } else if (const auto* typed = std::get_if<TextTyped>(&event); typed && !isRepeat) {
            type(typed->text);
        }
    }
}

void WordlMode::type(const std::string& text) {
    for (const char32_t letter : charactersOf(lowerCase(composed(text)))) {
        const auto key = keys_.find(letter);
        // Asked again for each letter, because the one before may have filled the row and closed
        // the round. Letters without a key are skipped.
        if (key == keys_.end() || !manager->isRoundOpen()) continue;
        focus().set(nullptr);  // or return, after a word, would press a button
        key->second->respond();
        addSpellingGameItem(*key->second);
    }
}

void WordlMode::takeBackTyped() {
    // Searches from the right for the last filled box. Dragged letters can leave gaps, so this
    // needn't be the box before the first empty one.
    const auto box = std::find_if_not(row_.rbegin(), row_.rend(), isEmptyBox);
    if (box == row_.rend() || !manager->isRoundOpen()) return;
    (*box)->respond();
    removeSpellingGameItem(**box);
}

// Judging

void WordlMode::checkRow() {
    manager->boxesLeft = int(std::ranges::count_if(row_, isEmptyBox));
    if (manager->boxesLeft == 0) {
        const int inPlace = checkWordlVictory();
        manager->gameStatusUI->jScoreBoard->wordFound = inPlace == letterCount;
        if (inPlace < letterCount) {
            // On the last row there is no further guess, so a wrong one loses the level instead of
            // leaving the round open.
            if (manager->roundNumber >= manager->totalRoundCount) return loseLevel(inPlace);
            return manager->closeRound(RoundEnd::Open);
        }
        // The puzzle is solved early. The gauges are fitted to the rounds really played, which has
        // to happen before roundNumber is overwritten; setting that to the total makes this row
        // count as the last one.
        manager->gameStatusUI->expectRounds(manager->roundNumber + 1);
        manager->roundNumber = manager->totalRoundCount;
    }
    manager->CheckWinConditions();
}

// Needs a full row, so that guess and answer are equally long. Each box also gets the sound of its
// letter.
int WordlMode::checkWordlVictory() {
    std::u32string guess;
    for (auto& box : row_) guess += box->letter;
    const std::vector<LetterMark> marks = judgeGuess(guess, wordToSpell);
    for (std::size_t i = 0; i < marks.size(); ++i) {
        row_[i]->foreGroundImage->color = colorOf(marks[i]);
        row_[i]->spoken = spokenLetter(guess[i]);
        markKey(guess[i], marks[i]);
    }
    hopAll(row_);
    get<AudioSource>()->play();
    return int(std::ranges::count(marks, LetterMark::InPlace));
}

/// All guesses were in vain. Each letter counts once more, as right if the last one had it in place.
void WordlMode::loseLevel(int lettersInPlace) {
    // The lost ones have to come first: the first of them turns the rounds still open into faults,
    // whereas a solved one would count them as right. With 3 letters in place, 2 rounds are lost
    // and then 3 solved. These five on top of six rows make the 11 that setUpRound expects.
    for (int i = lettersInPlace; i < letterCount; ++i) manager->gameStatusUI->closeRound(RoundEnd::Lost);
    for (int i = 0; i < lettersInPlace; ++i) manager->gameStatusUI->closeRound(RoundEnd::Solved);
    manager->host->narrator->sayAfterChime(theWordIs);
    showAnswer();
    manager->closeRound(RoundEnd::Lost);
}

void WordlMode::celebrate() {
    manager->host->narrator->hush();
    manager->host->narrator->letChimeRing();
    showAnswer();
}

LetterMark WordlMode::markOf(char32_t letter) const {
    const auto found = keyMarks_.find(letter);
    return found == keyMarks_.end() ? LetterMark::Unknown : found->second;
}

// Marks only rise, in the order of the enum: a key that is green stays green when its letter is
// later judged elsewhere or absent.
void WordlMode::markKey(char32_t letter, LetterMark mark) {
    keyMarks_[letter] = std::max(markOf(letter), mark);
    keys_.at(letter)->foreGroundImage->color = colorOf(markOf(letter));
}

Color WordlMode::colorOf(LetterMark mark) const {
    return mark == LetterMark::InPlace ? greenColor : mark == LetterMark::Elsewhere ? yellowColor : grayColor;
}

// Help

std::vector<Narrator::Clip> WordlMode::task() const { return {displayImage->spoken}; }

// Shows the way by dragging the answer's first letter to the first box of the open row.
Gesture WordlMode::nextGesture() const {
    return {&keys_.at(wordToSpell.front())->object(), &row_.front()->object()};
}

// Rules out up to four random letters that the answer lacks and that nothing is known of yet.
// Marking them absent keeps them out of the next hint; if none are left, nothing happens.
void WordlMode::giveHint() {
    constexpr std::size_t keysPerHint = 4;
    std::vector<char32_t> absent;
    for (const auto& [letter, key] : keys_)
        if (!contains(wordToSpell, letter) && markOf(letter) == LetterMark::Unknown) absent.push_back(letter);
    Random::shuffle(absent);
    absent.resize(std::min(absent.size(), keysPerHint));
    for (const char32_t letter : absent) {
        markKey(letter, LetterMark::Absent);
        keys_.at(letter)->wobble();
    }
}

}  // namespace Kelvaro
