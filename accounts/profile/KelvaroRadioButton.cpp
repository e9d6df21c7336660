/*
 * Ties a toggle to one boolean of the account. A table pairs the setting's name with the field
 * that is read and the method of the screen that changes it. The toggle follows the record on
 * enabling and on each refresh of the screen, while a flip is put back first and takes effect
 * through asParent. A name outside the table skips the record, and its flip goes straight to
 * onFlipped.
 */
#include "accounts/profile/KelvaroRadioButton.h"

#include "engine/ui/forms/Toggle.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(KelvaroRadioButton);

namespace {

struct AccountSwitch {
    const char* name;
    bool AccountFields::*state;
    void (KelvaroProfile2::*change)(bool);
};

const AccountSwitch* accountSwitchNamed(const std::string& name) {
    static const AccountSwitch switches[]{{"sendKelvaroNewsAllowed", &UData::sendKelvaroNewsAllowed,
                                           &KelvaroProfile2::changeNewsAndUpdatesEmails},
                                          {"sendKelvaroEmailAllowed", &UData::sendKelvaroEmailAllowed,
                                           &KelvaroProfile2::changeParentReportEmails},
                                          {"useDoReMi", &UData::useDoReMi, &KelvaroProfile2::changeDoReMi}};
    const auto* found = std::ranges::find(switches, name, &AccountSwitch::name);
    return found == std::end(switches) ? nullptr : found;
}

}  // namespace

void KelvaroRadioButton::onCreate() {
    get<engine::Toggle>()->onValueChanged.connect(*this, [this](bool isOn) { setUserAttribute(isOn); });
    if (kelvaroProfile2) kelvaroProfile2->onRefreshed.connect(*this, [this] { checkStates(); });
}

void KelvaroRadioButton::SetRadioButtonState(bool value) { get<engine::Toggle>()->isOn = value; }

void KelvaroRadioButton::checkStates() {
    const AccountSwitch* setting = accountSwitchNamed(analyticVariableName);
    // For an unknown name, or before there is a user manager, the toggle is left as it is.
    if (setting && UserManagerScript::instance) SetRadioButtonState(userManager().udata().*setting->state);
}

void KelvaroRadioButton::setUserAttribute(bool isOn) {
    const AccountSwitch* setting = accountSwitchNamed(analyticVariableName);
    if (!setting || !setUserAttributeOnChange || !kelvaroProfile2) return onFlipped(isOn);
    // The knob stays where it was until the gate has been answered.
    checkStates();
    kelvaroProfile2->asParent([this, setting, isOn] {
        (kelvaroProfile2.get()->*setting->change)(isOn);
        // Reads the record again, so that the toggle shows what is stored after the change, even
        // if that is not isOn.
        checkStates();
        onFlipped(isOn);
    });
}

}  // namespace Kelvaro
