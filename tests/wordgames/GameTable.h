#pragma once

#include "engine/core/Time.h"
#include "engine/text/Characters.h"
#include "tests/wordgames/SpellingTable.h"
#include "wordgames/quiz/QuizManager.h"
#include "wordgames/sentences/SentenceGameManager.h"
#include "wordgames/soup/WordSoupManager.h"
#include "wordgames/spelling/modes/WordlMode.h"

/// A child at any of the word games, who knows the answers and may pretend not to.
class GameTable : public SpellingTable {
public:
    using SpellingTable::SpellingTable;

    template <class T>
    static T* find() {
        return engine::world().find<T>();
    }
    static Kelvaro::WordSoupManager& soup() { return *find<Kelvaro::WordSoupManager>(); }
    static Kelvaro::SentenceGameManager& sentences() { return *find<Kelvaro::SentenceGameManager>(); }
    static Kelvaro::QuizManager& quiz() { return *find<Kelvaro::QuizManager>(); }
    static Kelvaro::WordlMode& puzzle() { return *find<Kelvaro::WordlMode>(); }
    static Kelvaro::GameStatusUI& status() { return *find<Kelvaro::GameStatusUI>(); }

    /// The spelling game and its like come first in one course, all others in another.
    static Kelvaro::KelvaroCourseSO& courseOf(Type type) {
        using enum Type;
        const bool isEarly =
            type == SpellingGame || type == CatagoryGame || type == Connect || type == WordListen;
        return course(isEarly ? "Animals" : "Seaside");
    }
    /// Of the first such level there.
    static int numberOf(Type type) {
        const auto& levels = courseOf(type).levels;
        for (std::size_t i = 0; i < levels.size(); ++i)
            if (auto* level = dynamic_cast<Kelvaro::KelvaroReadingLevel*>(levels[i].get()))
                if (level->kelvaroReadingLevelType == type) return int(i);
        throw std::logic_error("there is no such level");
    }
    static Kelvaro::KelvaroReadingLevel& levelOf(Type type) {
        return dynamic_cast<Kelvaro::KelvaroReadingLevel&>(*courseOf(type).levels[numberOf(type)]);
    }
    /// Without a number, in its own place of the course.
    void sitAt(Type type, int levelNr = -1) {
        open(levelOf(type), levelNr < 0 ? numberOf(type) : levelNr, courseOf(type));
    }

    bool isOpen() {
        if (find<Kelvaro::WordSoupManager>()) return !soup().isWon();
        if (find<Kelvaro::SentenceGameManager>()) return sentences().isRoundOpen();
        if (find<Kelvaro::QuizManager>()) return !quiz().questionAnswered;
        return game().isRoundOpen();
    }
    /// Closes the open round, or in the spelling game and its like takes one more step. Where a game allows a
    /// second try, a mistake is put right.
    void playRound(bool isRight = true) {
        if (find<Kelvaro::WordSoupManager>()) return findWord(isRight);
        if (find<Kelvaro::SentenceGameManager>()) return buildSentence(isRight);
        if (find<Kelvaro::QuizManager>()) return tapAnswer(isRight);
        if (game().kelvaroReadingLevelType == Type::Wordl)
            return guess(isRight ? puzzle().wordToSpell : puzzle().wordToSpell.substr(0, 1) + U"zzzz");
        if (!isRight) blunder();
        if (isOpen()) answer();
    }
    /// Does `round` whenever one is open, until the score board is up.
    void playLevel(const std::function<void()>& round) {
        for (int steps = 0; !status().jScoreBoard->object().isActive(); ++steps) {
            REQUIRE(steps < 300);
            const bool wasOpen = isOpen();
            skip(0.75);  // things are popping up
            if (wasOpen) round();
        }
    }
    void playLevel() {
        playLevel([this] { playRound(); });
    }

    void drawLine(Kelvaro::LetterGrid::Cell from, Kelvaro::LetterGrid::Cell to) {
        make({soup().cellAt(from).object().name, soup().cellAt(to).object().name});
    }
    void guess(const std::u32string& word) {
        for (const char32_t letter : word) play.tap("key_" + engine::toText(letter));
    }
    /// The first tile of that word that lies in the pool.
    void put(const std::string& word, std::size_t slotNr) {
        const auto& tiles = sentences().tiles;
        const auto tile = std::ranges::find_if(
            tiles, [&](auto& any) { return any->word == word && any->object().isActive(); });
        REQUIRE(tile != tiles.end());
        // Tiles and slots are named after their words, so their own names don't tell them apart.
        (*tile)->object().name = "wantedTile";
        sentences().slots.at(slotNr)->object().name = "wantedSlot";
        make({"wantedTile", "wantedSlot"});
        (*tile)->object().name = word;
        skip(0.5);
    }

private:
    void findWord(bool isRight) {
        const auto cells = soup().placedWordSoupWords.front().cells;
        if (!isRight) drawLine(cells[0], cells[1]);
        drawLine(cells.front(), cells.back());
    }
    void buildSentence(bool isRight) {
        const auto words = sentences().currentWords;
        if (!isRight)
            for (std::size_t i = 0; i < words.size(); ++i) put(words[(i + 1) % words.size()], i);
        for (const auto& slot : sentences().slots) slot->resetSlot();
        skip(0.5);
        for (std::size_t i = 0; i < words.size(); ++i) put(words[i], i);
    }
    void tapAnswer(bool isRight) {
        while (!quiz().firstSight.isOver()) play.wait(0.1);
        // A hint may have left no wrong answer to be tapped.
        for (const auto& answer : quiz().answerButtons)
            if (answer->object().isActive() && answer->isCorrectAnswer == isRight &&
                answer->button->interactable)
                return play.tap(answer->object().name);
        tapAnswer(true);
    }
};
