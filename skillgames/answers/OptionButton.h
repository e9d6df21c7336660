#pragma once

#include "engine/animation/Tween.h"
#include "engine/midi/MidiSong.h"
#include "skillgames/answers/IOptionButton.h"
#include "skillgames/answers/OnClickScript.h"

namespace Kelvaro {
class ISkillGameManager;
}

namespace Kelvaro::SkillGame {

/// What all answer buttons do. Picture and button are on the option object: this one, or its first child.
/// Parts that are missing are passed over.
class OptionButton : public engine::Component, public IOptionButton {
public:
    std::shared_ptr<engine::MidiSong> midiFile;   // the song that it stands for
    engine::Ref<engine::SceneObject> controller;  // carries the game that `OnPressed` asks
    int answerId = 0;
    bool answered = false;
    bool rightAnswer = false;
    engine::Ref<OnClickScript> onClickScript;
    bool colorFrameOnAnswer = true;

    virtual engine::SceneObject& GetOptionGO() const { return object(); }
    bool RightAnswered() const { return rightAnswer; }
    // Of the option's picture; none without one.
    Sprite GetSprite() const { return optionPicture() ? optionPicture()->picture : nullptr; }
    virtual Sprite GetOverrideSprite() const {
        return optionPicture() ? optionPicture()->overridePicture : nullptr;
    }

    // Of everything on an object and below it, in seconds. A colour's own alpha doesn't count.
    static void CrossFadeAlpha(engine::SceneObject& object, float target, float time);
    static void CrossFadeColor(engine::SceneObject& object, engine::Color target, float time);
    /// Of the frame, if there is one.
    void CrossFadeBorderColor(engine::Color target, float time);

    int GetAnswerNr() const override { return answerId; }
    bool IsAnswered() const override { return answered; }
    void SetOnClickScript(OnClickScript* click) override { onClickScript = click; }
    void OnPressed() override;
    void OnDisabled() override { Disable(); }
    void OnEnabled() override { Enable(); }
    void OnHighlightOn() override {}
    void OnAnswerCorrect() override;
    void OnAnswerWrong() override;
    void OnCorrect() override;
    void OnWrong() override {}
    void Reset() override {}
    void Disable() override { setInteractable(false); }
    void Enable() override { setInteractable(true); }
    void Hide() override;
    void Show() override { setShown(true); }
    void SetOverrideSprite(Sprite sprite) override;
    void SetSprite(Sprite sprite) override;
    void SetSpriteAndImageType(Sprite sprite, engine::Image::Type imageType) override;

    FIELDS(controller, answerId, colorFrameOnAnswer)
    OPERATIONS(OnPressed)

protected:
    engine::Image* optionPicture() const { return GetOptionGO().get<engine::Image>(); }
    void setShown(bool isShown);
    void setInteractable(bool isInteractable);
    /// A hop for a right answer, a shake of the head for a wrong one.
    void nod(bool isRight);

    engine::Tween blink_;

private:
    void blink(engine::Color color, engine::Color newColor);
};

/// Just that. No scene that ships has it.
class T1 : public OptionButton {
public:
    void OnHighlightOff() override {}
};

/// One that doesn't show how it was judged. Games add it to answers that have no other.
class PlayerOptionButton : public T1 {
public:
    void OnAnswerCorrect() override {}
    void OnAnswerWrong() override {}
    void Hide() override { setShown(false); }
};

/// The same around an instrument's picture, which only `SetSprite` shows. No scene that ships has it.
class InstrumentOptionButton : public PlayerOptionButton {
public:
    engine::SceneObject& GetOptionGO() const override { return *object().children().at(0); }
    void Show() override {}
};

/// Around a piece of notation.
class NotationOptionButton : public T1 {
public:
    engine::SceneObject& GetOptionGO() const override { return *object().children().at(0); }
    void Show() override {}
    void Hide() override { setShown(false); }
    void Reset() override;
    // Of the click script on the option object.
    void SetOldNotationController(Notation::NotationController* nc);
    Notation::NotationController* GetOldNotationController() const;
};

}  // namespace Kelvaro::SkillGame
