#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/World.h"
#include "skillgames/answers/OptionButton.h"
#include "skillgames/round/SkillGameManagerScript.h"

namespace Kelvaro::SkillGame {

/// What all music games share: their musicians, their pool of songs, judging and the looks of the answer
/// buttons. A game adds its set-up and its rounds, and runs their waits on the orchestrator.
class SkillGameManagerBase : public engine::Component, public ISkillGameManager {
public:
    using Numbers = std::vector<int>;

    static GameManagerScript& gameManagerScript() { return *GameManagerScript::instance; }
    // The orchestrator, by what it is wanted for.
    static SkillGameManagerScript& manager() { return *SkillGameManagerScript::instance; }
    static SkillGameStage& canvasUI() { return manager(); }
    static SkillGameRound& gameRound() { return manager(); }
    static scoreScript& scoreHandler() { return *manager().scoreGOScript; }

    // Musicians.

    /// Takes those that are shown, the first time.
    void SetupCharacterScripts();
    CharacterScripts* GetCharacterScripts() const override { return _characterScripts.get(); }
    CharacterScript* GetMainCharacterScript() const;
    void changeMidiInstruments(const Numbers& instrumentsToUse, engine::SceneObject* instrumentListToUse) {
        manager().changeMidiInstruments(instrumentsToUse, instrumentListToUse);
    }

    // Rounds.

    /// A new one, unless the game has ended.
    void nextRound() override;
    void endGame(bool victory) override { manager().endGame(victory); }
    /// Where the score board says so. One star wins.
    bool EndGameIfShould();

    // Judging.

    bool CanAnswer() const override;
    bool IsAnswerCorrect(int buttonNr) const override;
    bool IsCorrectOption(const IOptionButton& optionButton) const override {
        return IsAnswerCorrect(optionButton.GetAnswerNr());
    }
    bool checkAnswer(int) override { return false; }
    bool checkAnswerOption(IOptionButton& optionButton) override {
        return manager().checkAnswerOption_Internal(optionButton);
    }
    void addScore() override;
    bool showsNotation() const override { return false; }
    bool replaysRightAnswer() const override { return showsNotation(); }
    void playCorrectAnswer() override {}

    // Answer buttons.

    /// Those that are shown, by their numbers.
    template <class Button = OptionButton>
    static std::vector<Button*> FindOptionButtons() {
        auto buttons = engine::world().findAll<Button>();
        std::ranges::stable_sort(buttons, {}, &Button::answerId);
        return buttons;
    }
    void fixPlayerOptionButtons() override { wireOptionButtons("PlayerOptionButton"); }
    virtual void customize_onClickScript(OnClickScript&) {}
    void disableAllOptionsButtons() override;
    void enableAllOptionsButtons() override;
    void correctUserButtonAnimation() override;
    void wrongUserButtonAnimation() override;
    void resetUserButtonAnimation() override;

    // Waits, in seconds.

    engine::Routine waitAndThenEnableButtonsAfterTime(float wait);
    /// Whoever taps before the first note is heard can't have listened.
    engine::Routine enableButtonsWithFirstNote();
    engine::Routine waitAndThenPlayAllCharactersMidi(float wait, bool repeatTrack);
    engine::Routine waitAndThenPlayMidi(MidiSeqKaraokeScript& songPlayer, float wait) {
        return manager().waitAndThenPlayMidi(&songPlayer, wait);
    }

    // Songs: SkillGamePool.cpp

    /// "FOLDER/NAME.mid.bytes", on every musician.
    void loadSingleMidiResourceWithPath(const std::string& folderPath, const std::string& fileName,
                                        bool play);
    /// Fills the pool with "FOLDER/1 NAME.mid.bytes" to "FOLDER/40 NAME.mid.bytes", or else with the one
    /// without a number.
    static void loadAllMidisAndImagesWithPath(const std::string& folderPath, const std::string& fileName);
    /// Each musician gets the right song of its own place. Without `afterLoading`, with the level's
    /// recordings.
    void setCorrectMidiFileOnCharacters(const std::function<void()>& afterLoading = {});
    void setCorrectMidiFileOnCharacter(const std::function<void()>& afterLoading = {},
                                       const KelvaroLevelSO* kelvaroLevel = nullptr);

    // Of a place in the pool; "…/Song 3/2 name.mid" is song 3, part 2. Empty or -1 where that says nothing.
    static std::string GetMidiResourePath(int partNr);
    static int GetCurrentSongNr(int partNr);
    static int GetSongRealPartNr(int partNr);
    static std::string GetSongAndRealPartNr(int partNr);

    // Notation.

    /// Each object tagged "PlayerOptionButton" gets one, and the musicians take them in order.
    void linkPlayerOptionButtonsToNotationPiano();
    void linkCharactersToNotation();

protected:
    /// Sees that each object of that tag has an answer button, and joins that to its click script.
    void wireOptionButtons(std::string_view tag);

private:
    void setCorrectSong(std::size_t place, const std::function<void()>& afterLoading,
                        const KelvaroLevelSO* level);

    engine::Ref<CharacterScripts> _characterScripts;
    double firstNoteAt_ = 0;  // on the audio clock
};

}  // namespace Kelvaro::SkillGame
