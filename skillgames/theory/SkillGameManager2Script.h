#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "skillgames/answers/OnClickScript.h"

namespace Kelvaro {

/// Two quizzes without an end or a score: the name of a note, and the sum of some notes' lengths. It answers
/// to the buttons that are tagged "PlayerOptionButton".
class SkillGameManager2Script : public engine::Component, public INumberAnswers {
public:
    using Things = std::vector<engine::Ref<engine::SceneObject>>;

    enum class LevelTypeEnum { guessCorrectNote = 0, sumNotes = 1 };

    LevelTypeEnum levelType = LevelTypeEnum::guessCorrectNote;
    engine::Event<> onRight, onWrong;

    engine::Ref<engine::SceneObject> guessCorrectNoteCanvas;
    Things notationWholeNotes;  // from C upwards

    engine::Ref<engine::SceneObject> sumNotesCanvas;
    Things leftMostNotes, leftNotes, rightNotes, rightMostNotes;  // each a quarter, a half and a whole note
    Things plusSigns;                                             // between those four

    /// The first answer to a question counts; the next question comes two seconds after it.
    bool checkAnswer(int answer) override;

    void onStart() override;

    FIELDS(levelType, onRight, onWrong, guessCorrectNoteCanvas, notationWholeNotes, sumNotesCanvas,
           leftMostNotes, leftNotes, rightNotes, rightMostNotes, plusSigns)
    OPERATIONS(startNewRoundGuessCorrectNote, startNewSumNotesChallenge)

private:
    void startNewRoundGuessCorrectNote();
    void startNewSumNotesChallenge();
    /// The right one, and wrong ones from `minRange` to before `maxRange`.
    void offerAnswers(int minRange, int maxRange);
    std::string textOf(int answer) const;

    int correctAnswer = 0;
};

}  // namespace Kelvaro
