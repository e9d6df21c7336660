#pragma once

#include <string>

#include "app/road/SceneHelper.h"
#include "shared/FirstSight.h"
#include "skillgames/score/scoreScript.h"

namespace Kelvaro {

/// The end screen of a music game. It begins when it is first shown.
class EndSkillGameScript : public engine::Component {
public:
    engine::Ref<engine::SceneObject> skillGameManager;  // carries the orchestrator; or none
    engine::Ref<Kelvaro::scoreScript> scoreScript;      // serves where there is none
    engine::Ref<engine::SceneObject> endSkillGameAnimation;
    bool victory = false;

    void HideBackToMapButton();
    void goToMap();

    void onStart() override;

    FIELDS(skillGameManager, scoreScript, endSkillGameAnimation)
    OPERATIONS(goToMap)

private:
    FirstSight firstSight_;  // it comes up under hands that may still be playing
};

/// What the end screen's animation calls as it goes.
class EndGameAnimationFunctionCall : public engine::Component {
public:
    int starCounter = 0;
    std::string starAnimationToPlay;
    engine::Ref<SceneHelper> sceneHelper;

    void startStarAnimation();
    void startIdleAnimation() {}
    void startRemovingStarsAnimation();
    void goBackToMap() { sceneHelper->goBackToCorrectMap(); }

    FIELDS(sceneHelper)
    OPERATIONS(startStarAnimation, startIdleAnimation, startRemovingStarsAnimation, goBackToMap)
};

}  // namespace Kelvaro
