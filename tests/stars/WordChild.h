#pragma once

#include <random>

#include "tests/stars/Dreamer.h"
#include "tests/wordgames/GameTable.h"

/// A child at the word games who isn't perfect.
class WordChild : public GameTable {
public:
    /// Who knows what is asked and takes long, who guesses, and who asks for each hint.
    enum Kind { Slow, Guessing, Asking };

    WordChild(Kind kind, unsigned draw) : kind_(kind), chance_(draw + 1) {}

    /// Gives the stars of the level.
    int playLevelAsOneDoes() {
        playLevel([this] { playRoundAsOneDoes(); });
        return status().result()->GetStarCount();
    }
    /// Stops after a few steps, however far that is. False where nobody helps then.
    bool isHelpedInTheMiddle() {
        for (int steps = random(6); steps > 0 && !status().result(); --steps) {
            while (!isOpen() && !status().result()) skip(0.25);
            skip(0.75);
            if (isOpen()) playRound();
            skip(0.1 * random(20));
        }
        return Dreamer::isHelped(play);
    }

private:
    static constexpr double thought = 5.4, drag = 1;  // seconds

    int random(int count) { return int(chance_() % unsigned(count)); }

    void playRoundAsOneDoes() {
        if (kind_ == Asking) play.tap("hintButton");
        if (kind_ != Slow) return playRound(kind_ == Asking || random(3) > 0);
        if (find<Kelvaro::QuizManager>()) {
            listen();
        } else if (find<Kelvaro::SentenceGameManager>()) {
            skip((thought + drag) * double(sentences().currentWords.size()));
        } else if (find<Kelvaro::WordSoupManager>()) {
            skip(5 * thought);
        } else if (game().kelvaroReadingLevelType == Type::Wordl) {
            skip(puzzle().letterCount * thought);
            return playRound(/*isRight=*/game().roundNumber > 1);  // at the third guess
        } else {
            skip(thought + drag);
        }
        playRound();
    }

    /// To the story and the question, and to each answer, with a thought for each.
    void listen() {
        for (const auto* button : engine::world().findAll<Kelvaro::ListenButton>())
            skip(thought + 0.6 + (button->clip() ? button->clip()->length() : 0));
    }

    const Kind kind_;
    std::minstd_rand chance_;
};
