#pragma once

#include "engine/scene/Component.h"
#include "skillgames/tutorial/tutorialButton.h"

namespace Kelvaro {

/// One overlay of an explanation. Game time stands still from the first overlay to the end of the last, so
/// the animator beside it has to run `inRealTime`.
class TutorialAnimation : public engine::Component {
public:
    engine::Ref<Kelvaro::tutorialButton> tutorialButton;
    engine::Ref<engine::SceneObject> chainedTutorial;  // the overlay that follows, or none
    bool chainedPlayStarted = false;

    /// Shows an overlay, and lets its animator run.
    static void begin(engine::SceneObject& overlay);
    void animationFinished();

    void onEnable() override;
    void onDisable() override { releaseTime(); }
    void onDestroy() override { releaseTime(); }

    FIELDS(tutorialButton, chainedTutorial)
    OPERATIONS(animationFinished)

private:
    void releaseTime() const;
};

}  // namespace Kelvaro
