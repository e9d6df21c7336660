#pragma once

#include <functional>
#include <string>
#include <vector>

#include "accounts/windows/Waiting.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/cloud/AccountServices.h"

namespace Kelvaro {

/// The window that asks for a school's passcode. Where there is none yet it sets one, behind the parental
/// gate: else it would be the first child's who comes by. Who has forgotten it sets another one with the
/// account's password.
class MultiUserPasscodeScript : public engine::Component {
public:
    std::vector<engine::Ref<engine::InputField>> fields;  // one character each
    engine::Ref<engine::Label> enterPinCode;              // the title
    engine::Ref<engine::SceneObject> description;         // of a new passcode
    engine::Ref<engine::Button> saveButton;               // likewise
    engine::Ref<engine::SceneObject> digits, passwordPart;  // one or the other is seen
    engine::Ref<engine::SceneObject> forgotten;             // leads to the second
    engine::Ref<engine::InputField> password;
    engine::Ref<Waiting> waiting;

    /// Calls `purpose` if the right one is given.
    void ask(std::function<void()> purpose);
    /// The last character submits, except of a new passcode.
    void checkLength();
    void confirmPasscode();
    void askForPassword();
    void confirmPassword();

    FIELDS(fields, enterPinCode, description, saveButton, digits, forgotten, passwordPart, password, waiting)
    OPERATIONS(checkLength, confirmPasscode, askForPassword, confirmPassword)

private:
    enum class Passcode { Known, First, Replaced };

    void open(Passcode asked);
    static engine::Task<FIBGetResult<bool>> checkPasscode(std::string code, Passcode asked);

    std::function<void()> purpose_;
    Passcode asked_ = Passcode::Known;
};

}  // namespace Kelvaro
