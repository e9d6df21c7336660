/*
 * Takes the tap on an answer to the running game and changes the looks of that answer. checkAnswer
 * asks either the orchestrator or a game that judges by number, and the verdict comes back as an
 * indicator or a new background. Pressed looks are held back by answerSelected, startPositionSet
 * and instrumentButton. Names of instruments are read from the slider of the running game.
 */
#include "skillgames/answers/OnClickScript.h"

#include "app/localization/KelvaroLocalizedText.h"
#include "courses/musicians/ItemScript.h"
#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "playalong/NotationController.h"
#include "skillgames/round/SkillGameManagerScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(OnClickScript);

namespace {

bool isRunningGame(SharedUtil::LevelTypeEnum type) {
    return SkillGameManagerScript::instance && SkillGameManagerScript::instance->levelType == type;
}

}  // namespace

std::shared_ptr<Picture> highlightSprite(const std::string& name) {
    return Picture::load("Sprites/Highlight/" + name + ".svg");
}

void OnClickScript::onStart() {
    skillGameManager = world().findByTag("SkillGameManager");
    if (auto* button = get<Button>()) button->onClick.connect(*this, [this] { TaskOnClick(); });
    if (!borderImage) borderImage = get<Image>();
    callLater(&OnClickScript::lateClalSavePositionOfGUIElement, 0.5f);
}

void OnClickScript::lateClalSavePositionOfGUIElement() {
    startPosition = transform().position();
    startPositionSet = true;
}

// Taps

SkillGame::IOptionButton* OnClickScript::GetOptionButton() const {
    return object().getAbove<SkillGame::IOptionButton>();
}

void OnClickScript::TaskOnClick() {
    // The button needs no check here, since this runs only from the click that onStart connects to
    // that same button.
    if (!dontDisableInteractionOnClick) get<Button>()->interactable = false;
}

void OnClickScript::checkAnswer() {
    if (!skillGameManager) return;
    if (const auto* orchestrator = skillGameManager->get<SkillGameManagerScript>()) {
        if (!orchestrator->firstPassDone) return logInfo("SkillGame: First pass it not done");
        SkillGame::IOptionButton* option = GetOptionButton();
        if (option && orchestrator->skillGameManager->checkAnswerOption(*option)) showCorrectIndicator();
        // Set for a wrong answer too. From here on showSkin leaves the picture alone, until
        // changeBackgroundToDeselected clears the flag.
        answerSelected = true;
    } else if (auto* game = skillGameManager->get<INumberAnswers>(); game && instrumentButton) {
        game->checkAnswer(overWrittenAnswer) ? changebackgroundToCorrect() : changebackgroundToWrong();
    }
}

void OnClickScript::drumButtonPressed() { logInfo("Drum pressed"); }

// Looks

void OnClickScript::lookLikeCard() {
    instrumentButton = false;
    normalSprite = highlightSprite("filled_noshadow_9slice1");
    shadowSprite = highlightSprite("filled_shadow_9slice1");
    get<Image>()->picture = normalSprite;
    get<Image>()->type = Image::Type::Sliced;
}

void OnClickScript::showSkin(const Sprite& skin) {
    auto* picture = get<Image>();
    if (!picture || answerSelected || !startPositionSet || instrumentButton) return;
    picture->overridePicture = skin;
    picture->type = Image::Type::Sliced;
}

void OnClickScript::showBackground(const Sprite& background) {
    if (auto* picture = object().parent()->get<Image>()) picture->picture = background;
}

void OnClickScript::changeBackgroundToDeselected() {
    if (unSelectedBackground) showBackground(unSelectedBackground);
    answerSelected = false;
}

void OnClickScript::changeBorderColor(Color color) {
    // The alpha passed in has no effect: the frame becomes opaque with a notation controller and
    // fully transparent without one.
    color.a = notationController ? 1 : 0;
    if (Image* frame = notationController ? get<Image>() : borderImage.get()) frame->color = color;
}

void OnClickScript::showCorrectIndicator() {
    // The colour doubles as the sign that the indicator is already up, so a second call doesn't
    // punch it again. hideCorrectIndicator sets the alpha to 0, which makes the colours differ and
    // lets the next call through.
    if (!correctIndicator || correctIndicator->color == AnswerColor::mark) return;
    correctIndicator->color = AnswerColor::mark;
    correctIndicator->object().show();
    tween(*correctIndicator).punchScale(Vec3(0.5f), 0.5f);
}

void OnClickScript::hideCorrectIndicator() {
    if (!correctIndicator) return;
    correctIndicator->color.a = 0;
    correctIndicator->object().hide();
}

// Names

void OnClickScript::showInstrumentName() {
    if (isRunningGame(SharedUtil::LevelTypeEnum::typeInstrument)) writeInstrumentName();
}

void OnClickScript::showInstrumentFindName() {
    if (isRunningGame(SharedUtil::LevelTypeEnum::typeInstrumentFind)) writeInstrumentName();
}

void OnClickScript::hideInstrumentName() {
    if (instrumentName) instrumentName->text.clear();
}

void OnClickScript::writeInstrumentName() {
    // Both callers have gone through isRunningGame, so the instance exists.
    const SkillGameManagerScript& game = *SkillGameManagerScript::instance;
    if (!instrumentName || optionNr >= std::ssize(game.randomlyChosenOptions)) return;
    // The chosen options are child numbers of the slider: with {4, 0, 7} and optionNr 2, the name
    // comes from child 7.
    const SceneObject& item = *game.instrumentSlider()->child(game.randomlyChosenOptions[optionNr]);
    KelvaroLocalizedText::write(*instrumentName, item.name, item.get<ItemScript>()->displayName);
}

}  // namespace Kelvaro
