#pragma once

#include "skillgames/answers/IOptionButton.h"
#include "skillgames/round/CharacterScripts.h"

namespace Kelvaro {

namespace Notation {
class NotationController;
}

/// One kind of music game, as the orchestrator sees it. It is set up, has its buttons fixed and is started;
/// then rounds follow each other until it ends itself.
class ISkillGameManager {
public:
    using IOptionButton = SkillGame::IOptionButton;

    virtual ~ISkillGameManager() = default;

    /// None before the set-up.
    virtual CharacterScripts* GetCharacterScripts() const = 0;
    CharacterScripts* characterScripts() const { return GetCharacterScripts(); }

    virtual void setupSkillGame() = 0;
    virtual void fixPlayerOptionButtons() = 0;
    virtual void startSkillGame() = 0;
    virtual void startNewSkillGameRound() = 0;
    virtual void nextRound() = 0;
    virtual void endGame(bool victory) = 0;

    virtual bool CanAnswer() const = 0;
    virtual bool IsAnswerCorrect(int buttonNr) const = 0;
    virtual bool IsCorrectOption(const IOptionButton& optionButton) const = 0;
    /// Retired: answers come by `checkAnswerOption`.
    virtual bool checkAnswer(int buttonNr) = 0;
    virtual bool checkAnswerOption(IOptionButton& optionButton) = 0;
    virtual void addScore() = 0;
    /// Its answers or its question are written music.
    virtual bool showsNotation() const = 0;
    /// After each round the right answer is heard again: `playCorrectAnswer`, or the musicians' songs.
    virtual bool replaysRightAnswer() const = 0;
    virtual void playCorrectAnswer() = 0;

    virtual void disableAllOptionsButtons() = 0;
    /// From now on answers count.
    virtual void enableAllOptionsButtons() = 0;
    virtual void correctUserButtonAnimation() = 0;
    virtual void wrongUserButtonAnimation() = 0;
    virtual void resetUserButtonAnimation() = 0;
};

/// What the orchestrator asks of the game of playing along, beyond that.
class IPianoSkillGame {
public:
    virtual ~IPianoSkillGame() = default;

    /// Song `nr` of the pool has been loaded on a musician that has a notation.
    virtual void loadNotationPiano(int nr, MidiSeqKaraokeScript& player,
                                   Notation::NotationController& controller) = 0;
    virtual float currentSpeed() const = 0;
    /// The tempo slider stands at that share: from now on it plays at `share` times its speed multiplier.
    virtual void overrideSpeedByShare(float share) = 0;
};

}  // namespace Kelvaro
