/*
 * Guards an action with a passcode and runs it once the code is accepted. ask stores the action
 * and finds out whether a passcode exists, open sets the window up for one of three cases, and
 * confirmPasscode sends the digits to checkPasscode. The case in asked_ decides whether the code
 * is compared or set. The detour by the password leads back to open with Replaced.
 */
#include "accounts/groups/MultiUserPasscodeScript.h"

#include <algorithm>

#include "accounts/windows/Messages.h"
#include "engine/cloud/Cloud.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(MultiUserPasscodeScript);

using Verdict = FIBGetResult<bool>;

namespace {

/// Not who signs in through a provider alone.
bool hasPassword() {
    const engine::CloudUserRef user = engine::cloud().auth.currentUser();
    return user && std::ranges::any_of(user->providers, [](const engine::CloudUser::Provider& provider) {
               return provider.providerId == engine::CloudCredential::password;
           });
}

}  // namespace

// A later call replaces the stored purpose. If the service can't say whether there is a passcode,
// nothing opens: to take that for none would offer to set one.
void MultiUserPasscodeScript::ask(std::function<void()> purpose) {
    purpose_ = std::move(purpose);
    waiting->until(userManager().services.HasUserPinCode(), [this](const Verdict& exists) {
        if (!exists.Success()) return showRefusal(exists.ErrorText());
        if (exists.Value()) return open(Passcode::Known);
        askParent([this] { open(Passcode::First); });
    });
}

void MultiUserPasscodeScript::open(Passcode asked) {
    asked_ = asked;
    const bool isNew = asked != Passcode::Known;
    enterPinCode->text =
        isNew ? worded("set_passcode", "Set passcode") : worded("enter_passcode", "Enter passcode");
    description->setActive(isNew);
    saveButton->object().setActive(isNew);
    saveButton->interactable = false;
    // Offered for an existing passcode, and just to accounts whose password can be checked.
    forgotten->setActive(!isNew && hasPassword());
    passwordPart->hide();
    digits->show();
    for (const auto& field : fields) {
        field->clear();
        field->setRevealed(isNew);  // a slip that isn't seen would lock the teacher out
    }
    object().show();
    fields.front()->select();
}

// Runs over all fields, so the order in which they are filled doesn't matter. Clearing one turns
// the save button off again.
void MultiUserPasscodeScript::checkLength() {
    const bool isComplete = std::ranges::none_of(fields, [](auto& field) { return field->text.empty(); });
    saveButton->interactable = isComplete;
    if (isComplete && asked_ == Passcode::Known) confirmPasscode();
}

void MultiUserPasscodeScript::confirmPasscode() {
    std::string code;
    // The order of the list is the order of the code: fields with 4, 0, 7 and 1 give "4071".
    for (const auto& field : fields) code += field->text;
    waiting->until(checkPasscode(code, asked_), [this](const Verdict& verdict) {
        // A new one stays there to be sent again.
        if (verdict.Success() || asked_ == Passcode::Known) object().hide();
        if (!verdict.Success()) return showRefusal(verdict.ErrorText());
        if (!verdict.Value()) return tell(worded("wrong_passcode", "Wrong passcode"));
        // Emptied before it is called, so that a purpose that asks again can store its successor
        // without losing it afterwards.
        std::exchange(purpose_, {})();
    });
}

/// A first one that another device has set meanwhile stays.
engine::Task<Verdict> MultiUserPasscodeScript::checkPasscode(std::string code, Passcode asked) {
    const AccountServices& services = userManager().services;
    bool isToBeSet = asked == Passcode::Replaced;
    if (asked == Passcode::First) {
        const Verdict exists = co_await services.HasUserPinCode();
        if (!exists.Success()) co_return exists;
        // If a passcode has appeared since the window opened, the typed one is compared with it
        // instead of overwriting it.
        isToBeSet = !exists.Value();
    }
    if (!isToBeSet) co_return co_await services.ValidateUserPinCode(code);
    const FIBSaveResult set = co_await services.ChangeUserPinCode(code);
    // A code that has been set counts as the right one, so the purpose runs without its being
    // typed again.
    co_return Verdict::Create(set.ErrorText(), set.Success());
}

// Turns the open window from digits to password. asked_ stays as it is until the password is
// confirmed.
void MultiUserPasscodeScript::askForPassword() {
    enterPinCode->text = worded("passcode_password", "Your account's password");
    digits->hide();
    forgotten->hide();
    password->clear();
    passwordPart->show();
    password->select();
}

void MultiUserPasscodeScript::confirmPassword() {
    waiting->until(userManager().services.ValidatePassword(password->text), [this](const Verdict& verdict) {
        if (!verdict.Success()) return showRefusal(verdict.ErrorText());
        // Replaced skips the question whether a passcode exists and overwrites it. A wrong
        // password leaves the window open, with the error at the field.
        if (verdict.Value()) return open(Passcode::Replaced);
        password->error = worded("signin_wrong_password", "The password you entered is incorrect.");
        password->select();
    });
}

}  // namespace Kelvaro
