/*
 * Finds, creates and turns on a student's login through the account services. The enabling task
 * builds on the finding one, and both answer with a StudentLogin that carries either the login or
 * an error text. The parameters are taken by value so that they live on across each co_await.
 */
#include "accounts/players/StudentLogin.h"

#include "accounts/windows/Names.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

engine::Task<StudentLogin> findOrCreateRemoteAccess(PlayerGroupMember student, std::string groupId) {
    const AccountServices& services = userManager().services;
    const auto found = co_await services.FIBFindRemoteAccess(student.playerId, groupId);
    // A failed search ends here. Only a search that succeeds and finds nothing goes on to create a
    // login.
    if (!found.Success()) co_return StudentLogin::Create(found.ErrorText(), {});
    if (found.Value()) co_return StudentLogin::Create("", *found.Value());
    co_return co_await services.FIBCreateRemoteAccess(student.playerId, groupId,
                                                      createSafeRemoteUserName(student.name));
}

engine::Task<StudentLogin> enableRemoteAccessAsyncForGroupMember(PlayerGroupMember student,
                                                                 std::string groupId) {
    const StudentLogin found = co_await findOrCreateRemoteAccess(student, groupId);
    FIBRemoteAccessData login = found.Value();
    if (login.disabled) {
        const auto change =
            co_await userManager().services.FIBChangeRemoteAccess(student.playerId, groupId, true);
        // The login goes back with the error, still marked as disabled.
        if (!change.Success()) co_return StudentLogin::Create(change.ErrorText(), login);
        login.disabled = false;
    }
    // The answer to the reset takes the place of the login found above.
    if (login.needsPassword)
        co_return co_await userManager().services.FIBResetRemotePassword(student.playerId, groupId);
    co_return StudentLogin::Create(found.ErrorText(), login);
}

}  // namespace Kelvaro
