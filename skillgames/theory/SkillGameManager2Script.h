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

private:
    void setupGuessCorrectNote();
    void setupSumNotes();
    void startNewRoundGuessCorrectNote();
    void startNewSumNotesChallenge();
    void showSum(int terms);
    /// Hides the notes and plus signs of the last sum.
    void resetQuestion();
    void offerAnswers(int maxRange, int minRange);
    void setAnswerable(bool canAnswer);
    void takeAnswers() { setAnswerable(true); }
    /// The right one, and wrong ones from `minRange` to before `maxRange`, as many as there are.
    std::vector<int> randomlyGeneratePossibleAnswersWithCorrectAnswer(int answersCount, int maxRange,
                                                                      int minRange) const;
    std::string textOf(int answer) const;

    int correctAnswer = 0;
    std::string nameAsked_;
};

}  // namespace Kelvaro
