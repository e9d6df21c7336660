#pragma once

#include "skillgames/listening/SkillGameManagerInstrument.h"

namespace Kelvaro::SkillGame {

/// The musician shows an instrument; covered answers sound in turn, and the child picks that instrument's.
class SkillGameManagerInstrumentFind : public SkillGameManagerInstrument {
public:
    void setupSkillGame() override;
    void fixPlayerOptionButtons() override;
    void startNewSkillGameRound() override;
    bool checkAnswerOption(IOptionButton& optionButton) override;
    void playCorrectAnswer() override;

private:
    /// Off, it doesn't move to the notes: they may be another instrument's.
    void CharactersSetPlayOnInstrument(bool value);
    engine::Routine playFindRound();
    void addPreview(InstrumentMusicOptionButton& button);
    static engine::Routine ExpireMidiFile(double delay);

    engine::RoutineHandle expireMidiFileCoroutine;
};

}  // namespace Kelvaro::SkillGame
