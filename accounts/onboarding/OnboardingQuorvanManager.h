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

    void call_ShowStartScene(bool useLoadingScene, bool force_showStartScene) override;
    void goToLastScreen() override;
    void ShowSpinner() override;
    void DismissSpinner() override;

    KelvaroUserType userType() const override { return kelvaroUserType; }

    FIELDS(kelvaroUserType, screens, spinner)
};

}  // namespace Kelvaro
