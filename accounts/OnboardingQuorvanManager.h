#pragma once

#include "engine/scene/Component.h"
#include "shared/IOnboarding.h"

namespace Kelvaro {

/// Leads new people through their first steps.
class OnboardingQuorvanManager : public engine::Component, public IOnboarding {
public:
    KelvaroUserType kelvaroUserType = KelvaroUserType::family;
    std::vector<engine::Ref<engine::SceneObject>> screens;  // seen one after the other
    int showingScreenNr = 0;
    engine::Ref<engine::SceneObject> spinner;

    /// Unless it is forced, the steps that are left come first.
    void call_ShowStartScene(bool useLoadingScene, bool force_showStartScene);
    /// Moves on after a sign-in.
    void goToLastScreen();
    void ShowSpinner();
    void DismissSpinner();

    KelvaroUserType userType() const override { return kelvaroUserType; }

    FIELDS(kelvaroUserType, screens, spinner)
};

}  // namespace Kelvaro
