#pragma once

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "wordgames/quiz/ListenButton.h"

namespace Kelvaro {

/// One of the answers that a quiz offers.
class QuizAnswerButton : public engine::Component {
public:
    engine::Ref<engine::Label> answerButtonText;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::RoundedBox> face;
    engine::Ref<ListenButton> listenButton;
    engine::Ref<engine::SceneObject> correctGO, incorrectGO;
    engine::Color chosenColor, correctColor;
    bool isCorrectAnswer = false;

    void show(const std::string& text, bool isCorrect);
    void showAsChosen() { face->color = chosenColor; }
    void showMark();
    /// A hint takes it out of the choice.
    void ruleOut() { button->interactable = false; }
    /// Tells the manager above it.
    void choose();

    FIELDS(answerButtonText, button, face, listenButton, correctGO, incorrectGO, chosenColor, correctColor)
    OPERATIONS(choose)
};

}  // namespace Kelvaro
