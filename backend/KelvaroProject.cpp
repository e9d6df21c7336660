/*
 * Decides who may reach which path of the cloud tree and gathers the callable functions into one
 * project. Paths go through allows(), which tries the account's own nodes first and a student's
 * narrower rights last. The functions ask for rights themselves through demand() and the two
 * helpers built on it, which throw instead of returning false.
 */
#include "backend/KelvaroProject.h"

#include <algorithm>

#include "backend/Functions.h"
#include "backend/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

using engine::CloudPath;
using Access = engine::LocalProject::Access;

namespace {

bool isWithin(const CloudPath& path, const CloudPath& node) {
    // The node must be a prefix of the path: players/a/b/stars is within players/a/b, but
    // players/a is not. Comparing the sizes first keeps equal from running past the end of a
    // shorter path.
    return path.size() >= node.size() && std::equal(node.begin(), node.end(), path.begin());
}

/// Their own progress and their own line in the group; the rest of the group is theirs to see.
bool allowsStudent(const Student& student, Access access, const CloudPath& path) {
    const std::string& owner = student.ownerId;
    if (student.disabled) return false;
    if (isWithin(path, {CloudNodes::players, owner, student.playerId}) ||
        isWithin(path, {CloudNodes::groupMembers, owner, student.groupId, student.playerId}))
        return true;
    // Reached for everything outside the student's own two branches, so a write to another
    // member's line is refused.
    return access == Access::Read && (isWithin(path, {CloudNodes::groups, owner, student.groupId}) ||
                                      isWithin(path, {CloudNodes::groupMembers, owner, student.groupId}));
}

bool allows(Request& request, Access access, const CloudPath& path) {
    if (isWithin(path, {CloudNodes::tunes})) return true;
    if (request.userId.empty()) return false;
    for (const char* node : CloudNodes::ofAccount)
        if (isWithin(path, {node, request.userId})) return true;
    const auto student = Student::find(request, request.userId);
    return student && allowsStudent(*student, access, path);
}

}  // namespace

void demand(bool hasRight) {
    if (!hasRight) throw engine::CloudError(engine::CloudError::Code::PermissionDenied, "permission denied");
}

const std::string& demandAdult(Request& request) {
    // An account counts as an adult's when no student is stored under its id.
    demand(!request.userId.empty() && !Student::find(request, request.userId));
    return request.userId;
}

const std::string& demandOwner(Request& request, const Json& data, const char* key) {
    // The id that was sent must be the caller's own; a student is turned away by demandAdult
    // whichever id is sent.
    demand(data.at(key) == demandAdult(request));
    return request.userId;
}

engine::LocalProject kelvaroProject() {
    engine::LocalProject project{allows};
    for (auto list : {accountFunctions, groupFunctions, loginFunctions, remoteAccessFunctions})
        project.functions.merge(list());
    return project;
}

}  // namespace Kelvaro::Backend
