#pragma once

#include "accounts/groups/MultipleAccountManagerScript.h"
#include "accounts/players/StudentLogin.h"
#include "engine/ui/Image.h"
#include "engine/ui/forms/Toggle.h"

namespace Kelvaro {

/// The part of the player editor with a student's own login; a family has none. The switch shows what the
/// service has said, never what was only asked for.
class RemoteAccessSection : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<MultipleAccountManagerScript> manager;
    engine::Ref<engine::Toggle> enableRemoteAccessRadioButton;
    Part remoteAccessActive, remoteAccessNotActive, remoteAccessNotSaved;  // one at a time
    engine::Ref<engine::Label> remoteUserName, remotePassword;
    Part passwordNote;  // that it is shown this once
    Part codeWindow;
    engine::Ref<engine::Label> codeTitle;
    engine::Ref<engine::Image> code;

    void setRemoteAccessNotSaved();
    void showLoginOf(const PlayerGroupMember& student);

    void switchRemoteAccess(bool isOn);
    void makeNewPassword();
    /// A QR code whose link signs the student in.
    void showLoginCode();

    FIELDS(manager, enableRemoteAccessRadioButton, remoteAccessActive, remoteAccessNotActive,
           remoteAccessNotSaved, remoteUserName, remotePassword, passwordNote, codeWindow, codeTitle, code)
    OPERATIONS(switchRemoteAccess, makeNewPassword, showLoginCode)

private:
    void disableRemoteAccess();
    void takeWhenThere(const engine::Task<StudentLogin>& request);
    void showLogin();
    /// None: nothing is known of the login.
    void showOnly(const Part& state);

    PlayerGroupMember student_;
    FIBRemoteAccessData login_;
};

}  // namespace Kelvaro
