#pragma once

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Slides in from below whenever it is shown, while the screen behind it darkens.
class DialogPopup : public engine::Component {
public:
    engine::Ref<engine::Graphic> largeBackground;  // or none
    float largeBackgroundAlpha = 0.8f;
    engine::Ref<engine::SceneObject> innerDialog;
    float animationSpeed = 0.5f;                      // seconds
    engine::Ref<engine::SceneObject> activeLocation;  // has zoomed in for it, and goes back as it closes

    /// Slides out, and hides its object then.
    void CloseDialog();

    void onEnable() override;

    FIELDS(largeBackground, largeBackgroundAlpha, innerDialog, animationSpeed, activeLocation)
    OPERATIONS(CloseDialog)

private:
    engine::Vec3 placeAt(float y) const;
    float screenHeight() const;
    void Finish();
};

}  // namespace Kelvaro
