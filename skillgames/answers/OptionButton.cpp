/*
 * Carries out what answer buttons share: asking the game about a tap, showing the verdict, and
 * fading, hiding or refilling the picture. OnPressed only passes on the answer's number; the looks
 * of a verdict come from OnAnswerCorrect and OnAnswerWrong, mostly through onClickScript. Picture
 * and button are reached through GetOptionGO, so a subclass that overrides it redirects showing,
 * locking and sprites alike.
 */
#include "skillgames/answers/OptionButton.h"

#include "engine/ui/Button.h"
#include "playalong/NotationController.h"
#include "skillgames/round/ISkillGameManager.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(T1);
REGISTER(PlayerOptionButton);
REGISTER(InstrumentOptionButton);
REGISTER(NotationOptionButton);

namespace {

// Reads the alpha from the graphic at each step and not from the target, so a CrossFadeAlpha can
// run on the same graphic at the same time.
void fadeTint(Graphic& graphic, Color target, float time) {
    tween(graphic).value(graphic.tint, target, time, [&graphic](Color now) {
        graphic.tint = {now.r, now.g, now.b, graphic.tint.a};
    });
}

}  // namespace

void OptionButton::OnPressed() {
    if (auto* game = controller ? controller->get<ISkillGameManager>() : nullptr) game->checkAnswer(answerId);
}

// Answers

void OptionButton::OnAnswerCorrect() {
    answered = true;
    nod(true);
    if (!onClickScript) return;
    onClickScript->showCorrectIndicator();
    if (!colorFrameOnAnswer) return;
    onClickScript->changeBorderColor(AnswerColor::right);
    blink(onClickScript->correctColor, AnswerColor::right);
}

void OptionButton::OnAnswerWrong() {
    answered = true;
    nod(false);
    if (!onClickScript) return;
    // Without colorFrameOnAnswer only the blinking is left out here, whereas OnAnswerCorrect then
    // leaves the frame's colour alone as well.
    onClickScript->changeBorderColor(AnswerColor::wrong);
    if (colorFrameOnAnswer) blink(onClickScript->wrongColor, AnswerColor::wrong);
}

void OptionButton::OnCorrect() {
    // For an answer that was not judged itself: it gets the indicator, but neither nod nor blink.
    if (!answered && onClickScript) onClickScript->showCorrectIndicator();
}

void OptionButton::blink(Color color, Color newColor) {
    const Ref<Image> frame = onClickScript->borderImage;
    if (!frame) return;
    const auto show = [frame](Color now) { frame->color = {now.r, now.g, now.b, frame->color.a}; };
    // An earlier blink would go on writing to the same frame. Each round of the new one takes half
    // a second to color and half a second back, so the frame comes to rest in newColor.
    blink_.stop();
    blink_ = tween(*frame).value(newColor, color, 0.5f, show).value(color, newColor, 0.5f, show).repeat(3);
}

void OptionButton::CrossFadeAlpha(SceneObject& object, float target, float time) {
    for (Graphic* graphic : object.getAll<Graphic>(/*inactiveToo=*/true))
        tween(*graphic).value(graphic->tint.a, target, time, [graphic](float now) { graphic->tint.a = now; });
}

void OptionButton::CrossFadeColor(SceneObject& object, Color target, float time) {
    for (Graphic* graphic : object.getAll<Graphic>(/*inactiveToo=*/true)) fadeTint(*graphic, target, time);
}

void OptionButton::CrossFadeBorderColor(Color target, float time) {
    if (onClickScript && onClickScript->borderImage) fadeTint(*onClickScript->borderImage, target, time);
}

void OptionButton::nod(bool isRight) {
    if (isRight)
        tween(*this).punchScale(Vec3(0.08f), 0.45f);
    else
        tween(*this).rotateTo(3, 0.07f).rotateTo(-3, 0.12f).rotateTo(2, 0.1f).rotateTo(0, 0.08f);
}

void NotationOptionButton::Reset() {
    answered = false;
    // The blink has to end before the neutral colour is set below, as borderImage may be the very
    // picture that is being reset.
    blink_.stop();
    if (onClickScript) onClickScript->hideCorrectIndicator();
    if (Image* frame = optionPicture()) frame->color = AnswerColor::neutral;
}

void NotationOptionButton::SetOldNotationController(Notation::NotationController* nc) {
    if (auto* click = GetOptionGO().get<OnClickScript>()) click->notationController = nc;
}

Notation::NotationController* NotationOptionButton::GetOldNotationController() const {
    const auto* click = GetOptionGO().get<OnClickScript>();
    return click ? click->notationController.get() : nullptr;
}

// Being there

void OptionButton::Hide() {
    setShown(false);
    if (onClickScript) onClickScript->hideCorrectIndicator();
}

void OptionButton::setShown(bool isShown) {
    // Only the two components are switched; the option object itself stays active.
    if (Image* picture = optionPicture()) picture->setEnabled(isShown);
    if (auto* button = GetOptionGO().get<Button>()) button->setEnabled(isShown);
}

/// The button may be further in than the option object.
void OptionButton::setInteractable(bool isInteractable) {
    if (auto* button = GetOptionGO().getBelow<Button>(/*inactiveToo=*/true))
        button->interactable = isInteractable;
}

void OptionButton::SetOverrideSprite(Sprite sprite) {
    if (Image* picture = optionPicture()) picture->overridePicture = std::move(sprite);
}

void OptionButton::SetSprite(Sprite sprite) {
    if (Image* picture = optionPicture()) picture->picture = std::move(sprite);
    // A new picture also undoes an earlier Hide or Disable, so callers that want the button locked
    // must do that afterwards.
    setShown(true);
    setInteractable(true);
}

void OptionButton::SetSpriteAndImageType(Sprite sprite, Image::Type imageType) {
    SetSprite(std::move(sprite));
    if (Image* picture = optionPicture()) picture->type = imageType;
}

}  // namespace Kelvaro::SkillGame
