#pragma once

#include "skillgames/answers/MusicOptionButton.h"
#include "skillgames/listening/SongGame.h"

namespace Kelvaro::SkillGame {

/// The notes of a melody are shown; two or three answers sound in turn, and the child picks the one that
/// fits.
class SkillGameManagerMelodyFind : public SongGame {
public:
    void setupSkillGame() override;
    void fixPlayerOptionButtons() override;
    void customize_onClickScript(OnClickScript& onClickScript) override;
    void startNewSkillGameRound() override;
    bool checkAnswerOption(IOptionButton& optionButton) override;
    bool showsNotation() const override { return true; }
    void playCorrectAnswer() override;

private:
    void SetMidiFilesFromIntArray(const Numbers& options);
    void addPreview(MusicOptionButton& button, int songNr);
    engine::Routine waitAndThenPlayOptions();
};

/// The same with a rhythm.
class SkillGameManagerRhythmFind : public SkillGameManagerMelodyFind {
public:
    void setupSkillGame() override;

protected:
    engine::SceneObject& instrumentList() const override { return *canvasUI().percussionInstrumentSlider; }
};

}  // namespace Kelvaro::SkillGame
