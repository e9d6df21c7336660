#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "playerdata/cloud/AccountServices.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

/// The password is in it only when it has just been made: the service keeps nothing but its hash.
using StudentLogin = FIBGetResult<FIBRemoteAccessData>;

/// Makes one for a student who has none. One that is off stays so.
engine::Task<StudentLogin> findOrCreateRemoteAccess(PlayerGroupMember student, std::string groupId);
/// The same, and turns it on.
engine::Task<StudentLogin> enableRemoteAccessAsyncForGroupMember(PlayerGroupMember student,
                                                                 std::string groupId);

}  // namespace Kelvaro
