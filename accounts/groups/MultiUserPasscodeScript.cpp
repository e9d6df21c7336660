#include "accounts/groups/MultiUserPasscodeScript.h"

#include <algorithm>

#include "accounts/gate/ParentalWindow.h"
#include "accounts/windows/Messages.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(MultiUserPasscodeScript);

namespace {

using Verdict = FIBGetResult<bool>;

/// One that another device has set meanwhile stays.
engine::Task<Verdict> checkPasscode(std::string code, bool mayBeSet) {
    const AccountServices& services = userManager().services;
    if (mayBeSet) {
        const Verdict exists = co_await services.HasUserPinCode();
        if (!exists.Success()) co_return exists;
        if (!exists.Value()) {
            const FIBSaveResult set = co_await services.ChangeUserPinCode(code);
            co_return Verdict::Create(set.ErrorText(), set.Success());
        }
    }
    co_return co_await services.ValidateUserPinCode(code);
}

}  // namespace

void MultiUserPasscodeScript::ask(std::function<void()> purpose) {
    purpose_ = std::move(purpose);
    waiting->until(userManager().services.HasUserPinCode(), [this](const Verdict& exists) {
        if (!exists.Success()) return showMessage(reasonFor(exists.ErrorText(), somethingWentWrongText()));
        if (exists.Value()) return open(false);
        ParentalWindow::askParent([this] { open(true); });
    });
}

void MultiUserPasscodeScript::open(bool isFirstPasscode) {
    isFirstPasscode_ = isFirstPasscode;
    enterPinCode->text =
        isFirstPasscode ? worded("set_passcode", "Set passcode") : worded("enter_passcode", "Enter passcode");
    description->setActive(isFirstPasscode);
    saveButton->object().setActive(isFirstPasscode);
    saveButton->interactable = false;
    for (const auto& field : fields) {
        field->clear();
        field->setRevealed(isFirstPasscode);  // a slip that isn't seen would lock the teacher out
    }
    object().show();
    fields.front()->select();
}

void MultiUserPasscodeScript::checkLength() {
    const bool isComplete = std::ranges::none_of(fields, [](auto& field) { return field->text.empty(); });
    saveButton->interactable = isComplete;
    if (isComplete && !isFirstPasscode_) confirmPasscode();
}

void MultiUserPasscodeScript::confirmPasscode() {
    std::string code;
    for (const auto& field : fields) code += field->text;
    object().hide();
    waiting->until(checkPasscode(code, isFirstPasscode_), [this](const Verdict& verdict) {
        if (!verdict.Success()) return showMessage(reasonFor(verdict.ErrorText(), somethingWentWrongText()));
        if (!verdict.Value()) return showMessage(worded("wrong_passcode", "Wrong passcode"));
        std::exchange(purpose_, {})();
    });
}

}  // namespace Kelvaro
