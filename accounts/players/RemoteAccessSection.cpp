/*
 * Shows a student's own login in the player editor and sends changes to the account services.
 * showLoginOf comes first, because it sets the student_ that later requests use. Requests wait in
 * manager->waiting; logins that come back pass through takeWhenThere into login_, and showLogin
 * draws from there.
 */
#include "accounts/players/RemoteAccessSection.h"

#include "accounts/windows/Messages.h"
#include "engine/graphics/Picture.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(RemoteAccessSection);

void RemoteAccessSection::setRemoteAccessNotSaved() { showOnly(remoteAccessNotSaved); }

void RemoteAccessSection::showLoginOf(const PlayerGroupMember& student) {
    student_ = student;
    // Forgets the login of the student shown before, as takeWhenThere would otherwise carry that
    // password over to this one.
    login_ = {};
    showOnly(nullptr);
    // showOnly has just set whether the section is active, so a family, or a school without remote
    // access, sends no request and gets no login made.
    if (object().isActive()) takeWhenThere(findOrCreateRemoteAccess(student, manager->selectedGroupId));
}

void RemoteAccessSection::switchRemoteAccess(bool isOn) {
    // Puts the switch back to the opposite of what was asked until the service answers. Turning on
    // sets it to false here, and showOnly sets it to true once the login is active. After a
    // refusal it stays put back.
    enableRemoteAccessRadioButton->isOn = !isOn;
    if (!isOn) return disableRemoteAccess();
    takeWhenThere(enableRemoteAccessAsyncForGroupMember(student_, manager->selectedGroupId));
}

void RemoteAccessSection::disableRemoteAccess() {
    const auto turningOff =
        userManager().services.FIBChangeRemoteAccess(student_.playerId, manager->selectedGroupId, false);
    manager->waiting->until(turningOff, [this](const FIBSaveResult& result) {
        if (!result.Success())
            return tell(
                reasonFor(result.ErrorText(),
                          worded("logins_still_on", "The login could not be turned off. It is still on.")));
        // The answer to a save brings no login with it, so the flag is changed here by hand.
        login_.disabled = true;
        showLogin();
    });
}

void RemoteAccessSection::makeNewPassword() {
    askFirst(worded("logins_new_password_question",
                    "The old password and QR code end, and {0} has to sign in anew at home. The stars stay.",
                    student_.name),
             [self = engine::Ref(this)] {
                 // The answer to the question may come after this section is gone, so self is
                 // checked first.
                 if (self)
                     self->takeWhenThere(userManager().services.FIBResetRemotePassword(
                         self->student_.playerId, self->manager->selectedGroupId));
             });
}

void RemoteAccessSection::takeWhenThere(const engine::Task<StudentLogin>& request) {
    manager->waiting->until(request, [this](const StudentLogin& answer) {
        if (!answer.Success()) {
            // An empty user name means that no login has arrived for this student yet, so the text
            // speaks of creating one. Otherwise a change to an existing login was refused.
            const std::string failure = login_.userName.empty()
                                            ? worded("logins_error", "Error creating remote user")
                                            : refusedText();
            return tell(reasonFor(answer.ErrorText(), failure));
        }
        // Keeps a password already known when the answer has none. After makeNewPassword the
        // password is in login_; switching off changes only the flag, and switching on again may
        // bring an empty password, so the known one is put back.
        const std::string known = login_.password;
        login_ = answer.Value();
        if (login_.password.empty()) login_.password = known;
        showLogin();
    });
}

void RemoteAccessSection::showLoginCode() {
    const auto making =
        userManager().services.FIBCreateRemoteLoginQRcode(student_.playerId, manager->selectedGroupId);
    manager->waiting->until(making, [this](const FIBGetResult<QRCodeResult>& made) {
        if (!made.Success()) return showRefusal(made.ErrorText());
        codeTitle->text = student_.name;
        code->picture = engine::Picture::fromDrawing(made.Value().drawing());
        codeWindow->show();
    });
}

void RemoteAccessSection::showLogin() {
    remoteUserName->text = login_.userName;
    // The dots stand for a password that is not known here, and the note appears only beside a
    // real one.
    remotePassword->text = login_.password.empty() ? "••••••••" : login_.password;
    passwordNote->setActive(!login_.password.empty());
    showOnly(login_.disabled ? remoteAccessNotActive : remoteAccessActive);
}

void RemoteAccessSection::showOnly(const Part& state) {
    object().setActive(!userManager().IsFamilyAccount() && userManager().IsSchoolRemoteEnabled());
    // A null state matches none of the three parts, which leaves them all hidden and the switch
    // off.
    for (const Part& part : {remoteAccessActive, remoteAccessNotActive, remoteAccessNotSaved})
        part->setActive(part == state);
    enableRemoteAccessRadioButton->object().setActive(state != remoteAccessNotSaved);
    enableRemoteAccessRadioButton->isOn = state == remoteAccessActive;
}

}  // namespace Kelvaro
