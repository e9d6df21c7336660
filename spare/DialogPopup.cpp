/*
 * Slides a dialog up from below the screen and back down. onEnable puts it one screen height down
 * and starts the tweens; CloseDialog sends it back, and Finish hides the object only when that
 * slide is over. Since the start is set up in onEnable, each showing begins afresh.
 */
#include "spare/DialogPopup.h"

#include "engine/animation/Tweens.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "spare/LevelSelectionAnimation.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DialogPopup);

void DialogPopup::onEnable() {
    if (largeBackground) {
        largeBackground->color = Color::clear();
        tween(*largeBackground).fadeTo(largeBackgroundAlpha, animationSpeed);
    }
    // Has to come before the tween, which sets out from where the dialog is.
    innerDialog->transform.setLocalPosition(placeAt(-screenHeight()));
    tween(*innerDialog).moveToLocal(placeAt(0), animationSpeed).ease(Ease::InOutBack, 0.5f);
}

void DialogPopup::CloseDialog() {
    if (largeBackground) tween(*largeBackground).fadeTo(0, animationSpeed);
    tween(*innerDialog)
        .moveToLocal(placeAt(-screenHeight()), animationSpeed)
        .ease(Ease::InOutSine)
        .then([self = Ref(this)] {
            // The component may be destroyed during the slide, so the callback holds a Ref and
            // tests it.
            if (self) self->Finish();
        });
    if (auto* location = activeLocation ? activeLocation->get<LevelSelectionAnimation>() : nullptr)
        location->RewindAnimation();
}

void DialogPopup::Finish() {
    tweens().stop(*innerDialog);
    object().hide();
}

Vec3 DialogPopup::placeAt(float y) const {
    // Keeps x and z, so the dialog moves only up and down.
    const Vec3 place = innerDialog->transform.localPosition();
    return {place.x, y, place.z};
}

/// In the dialog's own units: a small screen has fewer pixels than that, and would still show it.
float DialogPopup::screenHeight() const {
    Canvas* canvas = object().getAbove<Canvas>();
    if (!canvas) return graphics().screenSize().y;
    // Brings the size up to date before it is read.
    canvas->layOut();
    return canvas->object().getOrAdd<Box>().area().size.y;
}

}  // namespace Kelvaro
