#pragma once

#include <functional>
#include <string>
#include <vector>

#include "accounts/windows/Waiting.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"

namespace Kelvaro {

/// The window that asks for a school's passcode. Where there is none yet it sets one, behind the parental
/// gate: else it would be the first child's who comes by.
class MultiUserPasscodeScript : public engine::Component {
public:
    std::vector<engine::Ref<engine::InputField>> fields;  // one character each
    engine::Ref<engine::Label> enterPinCode;              // the title
    engine::Ref<engine::SceneObject> description;         // of a first passcode
    engine::Ref<engine::Button> saveButton;               // likewise
    engine::Ref<Waiting> waiting;

    /// Calls `purpose` if the right one is given.
    void ask(std::function<void()> purpose);
    /// The last character submits, except of a first passcode.
    void checkLength();
    void confirmPasscode();

    FIELDS(fields, enterPinCode, description, saveButton, waiting)
    OPERATIONS(checkLength, confirmPasscode)

private:
    void open(bool isFirstPasscode);

    std::function<void()> purpose_;
    bool isFirstPasscode_ = false;
};

}  // namespace Kelvaro
