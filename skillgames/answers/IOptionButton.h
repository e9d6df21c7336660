#pragma once

#include <memory>

#include "engine/ui/Image.h"

namespace Kelvaro {
class OnClickScript;
}

namespace Kelvaro::SkillGame {

/// One answer that a round offers. It knows its number and shows what it is told; others judge.
class IOptionButton {
public:
    using Sprite = std::shared_ptr<engine::Picture>;

    virtual ~IOptionButton() = default;

    virtual int GetAnswerNr() const = 0;
    virtual bool IsAnswered() const = 0;
    virtual void SetOnClickScript(OnClickScript* onClickScript) = 0;
    /// Retired: taps come by the click script.
    virtual void OnPressed() = 0;
    virtual void OnDisabled() = 0;
    virtual void OnEnabled() = 0;

    // While its song sounds.
    virtual void OnHighlightOn() = 0;
    virtual void OnHighlightOff() = 0;
    // It was tapped.
    virtual void OnAnswerCorrect() = 0;
    virtual void OnAnswerWrong() = 0;
    // The round is over, and it turns out to be right or wrong.
    virtual void OnCorrect() = 0;
    virtual void OnWrong() = 0;
    /// For a new round.
    virtual void Reset() = 0;

    virtual void Disable() = 0;
    virtual void Enable() = 0;
    virtual void Hide() = 0;
    virtual void Show() = 0;

    virtual void SetOverrideSprite(Sprite sprite) = 0;
    /// It is shown too, and can be tapped.
    virtual void SetSprite(Sprite sprite) = 0;
    virtual void SetSpriteAndImageType(Sprite sprite, engine::Image::Type imageType) = 0;
};

}  // namespace Kelvaro::SkillGame
