/*
 * Gives a button's label the state colours of the button. showState lets Button do its own part,
 * looks for a label if none is set, and then fades the label's tint from its present value to the
 * new colour.
 */
#include "engine/animation/Tween.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace Kelvaro::SoundDetection {

/// A button whose text takes the colour of its state too.
class ButtonColorText : public Button {
public:
    Ref<Label> text;  // none: the first below it

    MORE_FIELDS(Button, text)

protected:
    void showState(State state, bool atOnce) override {
        // Overrides, at every change of state, the selected colour that the scene has set.
        colors.selected = Color::black();
        Button::showState(state, atOnce);
        if (!text) text = object().getBelow<Label>();
        if (!text) return;
        // Indexed by the state's number, so the order here must match that of State.
        const Color of[] = {colors.normal, colors.highlighted, colors.pressed, colors.selected,
                            colors.disabled};
        const float times = colors.colorMultiplier;
        const auto tint = [text = text](Color color) { text->tint = color; };
        // After a quick change of state, two tweens would otherwise set the tint at once.
        fade_.stop();
        fade_ = tween(*text)
                    .value(text->tint, of[int(state)] * Color{times, times, times, times},
                           atOnce ? 0 : colors.fadeDuration, tint)
                    .inRealTime();
    }

private:
    Tween fade_;
};

REGISTER(ButtonColorText);

}  // namespace Kelvaro::SoundDetection
