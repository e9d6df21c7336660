/*
 * Sets an answer button's look for the stages of a round and passes a tap on to the QuizManager
 * above it.
 */
#include "wordgames/quiz/QuizAnswerButton.h"

#include "wordgames/host/Furniture.h"
#include "wordgames/quiz/QuizManager.h"

namespace Kelvaro {

using namespace engine;

REGISTER(QuizAnswerButton);

// Buttons are reused from round to round, so the last one's colour, marks and ruleOut are undone
// here.
void QuizAnswerButton::show(const std::string& text, bool isCorrect) {
    answerButtonText->text = text;
    isCorrectAnswer = isCorrect;
    face->color = Color::white();
    correctGO->hide();
    incorrectGO->hide();
    button->interactable = true;
}

void QuizAnswerButton::showMark() {
    SceneObject& mark = isCorrectAnswer ? *correctGO : *incorrectGO;
    mark.show();
    popUp(mark);
    if (isCorrectAnswer) face->color = correctColor;
}

void QuizAnswerButton::choose() { object().getAbove<QuizManager>()->Answer(*this); }

}  // namespace Kelvaro
