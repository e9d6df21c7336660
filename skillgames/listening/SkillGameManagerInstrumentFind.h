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
    bool replaysRightAnswer() const override { return true; }
    void playCorrectAnswer() override;

    /// Instruments that sound together, one a musician.
    using InstrumentGroup = Numbers;
    using InstrumentGroups = std::vector<InstrumentGroup>;

    /// Each option by itself.
    static InstrumentGroups GenerateBasicInstrumentGroupList(const Numbers& options);
    // Drawn from `allowed`, none twice in a group. A list's groups hold `count` each, in order.
    static InstrumentGroup ChooseRandomInstrumentGroup(Numbers allowed, int n);
    static InstrumentGroups ChooseRandomInstrumentGroupList(const Numbers& allowed, int count, int n);
    /// `n` groups, and `correct` is one of them.
    static InstrumentGroups ChooseRandomInstrumentGroupLists(const Numbers& allowed, int count, int n,
                                                             const InstrumentGroup& correct);
    /// As many as there are answers.
    static InstrumentGroups GenerateRandomInstrumentGroup(const Numbers& allowed,
                                                          const InstrumentGroup& correct);
    /// The answers sound like these, in the order of their numbers.
    void SetMidiFilesFromGroupList(const InstrumentGroups& groups);

private:
    /// Off, it doesn't move to the notes: they may be another instrument's.
    void CharactersSetPlayOnInstrument(bool value);
    engine::Routine startNewInstrumentFindSkillGameRound();
    void addPreview(InstrumentMusicOptionButton& button, const InstrumentGroup& group);
    static engine::Routine ExpireMidiFile(double delay);
    void StopCoroutineExpireMidiFile() { manager().stop(expireMidiFileCoroutine); }

    engine::RoutineHandle expireMidiFileCoroutine;
};

}  // namespace Kelvaro::SkillGame
