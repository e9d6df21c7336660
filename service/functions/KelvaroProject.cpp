#include "service/functions/KelvaroProject.h"

#include <algorithm>

#include "engine/cloud/CloudValues.h"
#include "engine/core/Secure.h"
#include "service/functions/Functions.h"
#include "service/functions/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

using engine::CloudPath;
using engine::isWithin;
using Access = LocalProject::Access;

namespace {

constexpr const char* stars = "totalStars_fablink";

/// Their own progress, their stars in the group and the school's two rooms; the rest of the group, and the
/// account that they were given, are theirs to see. Each of these has a bound of its own, so nobody fills the
/// school's account.
bool allowsStudent(const Student& student, Access access, const CloudPath& path) {
    const std::string& owner = student.ownerId;
    if (student.disabled) return false;
    if (isWithin(path, {CloudNodes::players, owner, student.playerId}) ||
        isWithin(path, {CloudNodes::groupMembers, owner, student.groupId, student.playerId, stars}) ||
        isWithin(path, {CloudNodes::users, student.userId, CloudNodes::userData}) ||
        isWithin(path, {CloudNodes::tunes, owner, CloudNodes::room}) ||
        isWithin(path, {CloudNodes::tunes, owner, CloudNodes::groupActivity}))
        return true;
    return access == Access::Read && (isWithin(path, {CloudNodes::users, student.userId}) ||
                                      isWithin(path, {CloudNodes::groups, owner, student.groupId}) ||
                                      isWithin(path, {CloudNodes::groupMembers, owner, student.groupId}));
}

/// A device that was away would bring the progress of a deleted player back.
bool isGone(Request& request, const CloudPath& path) {
    return path.size() > 2 && path[0] == CloudNodes::players && isDeleted(request, path[1], path[2]);
}

bool allows(Request& request, Access access, const CloudPath& path) {
    if (request.userId.empty() || (access == Access::Write && isGone(request, path))) return false;
    if (const auto student = Student::find(request, request.userId))
        return allowsStudent(*student, access, path);
    return std::ranges::any_of(CloudNodes::ofAccount, [&](const char* node) {
        return isWithin(path, {node, request.userId});
    });
}

/// A student writes their stars into the class list, which everybody of the class reads.
bool fits(const CloudPath& path, const Json& value) {
    const auto found = std::ranges::find(path, stars);
    return found == path.end() || (found + 1 == path.end() && (value.is_number_integer() || value.is_null()));
}

}  // namespace

void demand(bool hasRight) {
    if (!hasRight) throw engine::CloudError(engine::CloudError::Code::PermissionDenied, "permission denied");
}

const std::string& demandAdult(Request& request) {
    demand(!request.userId.empty() && !Student::find(request, request.userId));
    return request.userId;
}

const std::string& demandOwner(Request& request, const Json& data, const char* key) {
    demand(data.at(key) == demandAdult(request));
    return request.userId;
}

std::string subjectOf(const std::string& kind, const std::string& userId, const std::string& hash) {
    return kind + ' ' + userId + ' ' + engine::sha256(hash).substr(0, 8);
}

LocalProject kelvaroProject() {
    LocalProject project{.allows = allows,
                         .forgetUser = forgetUser,
                         .endOldLogins = endStudentLogins,
                         .hasOldLogins = Student::anyOfOwner,
                         .name = "Kelvaro",
                         .fits = fits};
    for (auto list :
         {accountFunctions, galleryFunctions, groupFunctions, loginFunctions, remoteAccessFunctions})
        project.functions.merge(list());
    return project;
}

}  // namespace Kelvaro::Backend
