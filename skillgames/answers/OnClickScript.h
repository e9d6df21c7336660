#pragma once

#include <memory>
#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "skillgames/answers/IOptionButton.h"

namespace Kelvaro {

namespace Notation {
class NotationController;
}

/// The colours that answers are shown in.
namespace AnswerColor {
constexpr engine::Color right{94 / 255.f, 203 / 255.f, 158 / 255.f, 1};
constexpr engine::Color wrong{236 / 255.f, 73 / 255.f, 80 / 255.f, 1};
constexpr engine::Color mark{101 / 255.f, 176 / 255.f, 145 / 255.f, 1};
constexpr engine::Color sounding{1, 235 / 255.f, 4 / 255.f, 1};
constexpr engine::Color neutral{0.5f, 0.5f, 0.5f, 1};
}  // namespace AnswerColor

/// One of the skins and signs of answer buttons, in "Sprites/Highlight/".
std::shared_ptr<engine::Picture> highlightSprite(const std::string& name);

/// A game without an orchestrator, whose buttons each stand for a number.
class INumberAnswers {
public:
    virtual ~INumberAnswers() = default;
    virtual bool checkAnswer(int answer) = 0;
};

/// On the part of an answer that is tapped: takes the tap to the game on the object tagged
/// "SkillGameManager". Its button is bound to `checkAnswer`. Any of its parts may be missing.
class OnClickScript : public engine::Component {
public:
    using Sprite = std::shared_ptr<engine::Picture>;

    int optionNr = 0;
    int overWrittenAnswer = 0;      // for `INumberAnswers`
    bool instrumentButton = false;  // it has no pressed look, and may answer to `INumberAnswers`
    bool dontDisableInteractionOnClick = false;
    bool answerSelected = false;
    engine::Ref<engine::SceneObject> skillGameManager;
    engine::Vec3 startPosition{0};  // taken half a second after the start
    bool startPositionSet = false;

    // For its parent's picture.
    Sprite selectedBackground, correctAnswerBackground, wrongAnswerBackground, unSelectedBackground;
    Sprite normalSprite, shadowSprite;  // for its own: pressed, and at rest
    bool useShadow = true;
    engine::Color normalColor = AnswerColor::neutral, correctColor, wrongColor;  // of the frame
    engine::Ref<Notation::NotationController> notationController;  // with one, its own picture is the frame
    engine::Ref<engine::Image> borderImage, buttonImage, correctIndicator;
    engine::Ref<engine::Label> instrumentName;

    /// On this object or above it; or none.
    SkillGame::IOptionButton* GetOptionButton() const;
    void checkAnswer();
    void drumButtonPressed();

    /// A white card with round corners.
    void lookLikeCard();
    void setButtonPressedState() { showSkin(normalSprite); }
    void setButtonUnPressedState() { showSkin(useShadow ? nullptr : normalSprite); }
    void changebackgroundToSelected() { showBackground(selectedBackground); }
    void changebackgroundToCorrect() { showBackground(correctAnswerBackground); }
    void changebackgroundToWrong() { showBackground(wrongAnswerBackground); }
    void changeBackgroundToDeselected();
    void changeBorderColor(engine::Color color);
    void showCorrectIndicator();
    void hideCorrectIndicator();

    // Each in its own kind of game only.
    void showInstrumentName();
    void showInstrumentFindName();
    void hideInstrumentName();

    void onStart() override;

    FIELDS(optionNr, overWrittenAnswer, instrumentButton, dontDisableInteractionOnClick, selectedBackground,
           correctAnswerBackground, wrongAnswerBackground, unSelectedBackground, normalSprite, shadowSprite,
           useShadow, normalColor, correctColor, wrongColor, borderImage, buttonImage, correctIndicator,
           instrumentName)
    OPERATIONS(checkAnswer, drumButtonPressed, setButtonPressedState, setButtonUnPressedState,
               changebackgroundToSelected, changeBackgroundToDeselected)

private:
    void TaskOnClick();
    void lateClalSavePositionOfGUIElement();
    void showSkin(const Sprite& skin);
    void showBackground(const Sprite& background);
    void writeInstrumentName();
};

}  // namespace Kelvaro
