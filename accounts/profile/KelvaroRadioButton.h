#pragma once

#include <string>

#include "accounts/profile/KelvaroProfile2.h"

namespace Kelvaro {

/// Makes the `Toggle` beside it show and change one setting of the account. With any other name the switch
/// keeps its own state, and only tells of a flip.
class KelvaroRadioButton : public engine::Component {
public:
    /// "sendKelvaroNewsAllowed", "sendKelvaroEmailAllowed" or "useDoReMi".
    std::string analyticVariableName = "VariableName";
    bool setUserAttributeOnChange = true;
    engine::Ref<KelvaroProfile2> kelvaroProfile2;
    engine::Event<bool> onFlipped;

    void SetRadioButtonState(bool value);
    void checkStates();

    void onCreate() override;
    void onEnable() override { checkStates(); }

    FIELDS(analyticVariableName, setUserAttributeOnChange, kelvaroProfile2, onFlipped)
    OPERATIONS(SetRadioButtonState)

private:
    void setUserAttribute(bool isOn);
};

}  // namespace Kelvaro
