// Groups of players, and their members.

#include "service/functions/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

using engine::CloudError;

// Called before anything is written, because an update where nothing stands would make a new node,
// just as `putMember` makes a member with one.
void demandNode(Request& request, const engine::CloudPath& path) {
    if (request.tree.get(path).is_null())
        throw CloudError(CloudError::Code::InvalidRequest, "there is no such group or member");
}

// Counts the stored list afresh instead of adding or taking one, so putting in a member who is
// there already leaves the number as it was. It has to come after the change to the list.
void countMembers(Request& request, const std::string& groupId) {
    request.tree.set({CloudNodes::groups, request.userId, groupId, "memberCount"},
                     request.tree.get({CloudNodes::groupMembers, request.userId, groupId}).size());
}

/// So that a device that has it still knows it for deleted, not for lost.
void noteDeletion(Request& request, const std::string& id) {
    request.tree.set({CloudNodes::deleted, request.userId, id}, request.date.shortText());
}

/// Of players who are about to leave this group: their logins for it, and the progress of those in no other.
void forgetMembers(Request& request, const std::string& groupId, const std::set<std::string>& playerIds) {
    constexpr std::size_t most = 3'500;  // said before anything is written, as it may be asked for endlessly
    // Starts with everybody and loses whoever another group still lists. With players a and b
    // here, and b in a second group as well, only a is left: b keeps the progress, but not a login
    // for this group.
    std::set<std::string> leaving = playerIds;
    const Json groups = request.tree.get({CloudNodes::groupMembers, request.userId});  // a whole school's
    for (auto& group : groups.items())
        if (group.key() != groupId)
            for (auto& member : group.value().items()) leaving.erase(member.key());
    if (leaving.size() > most)
        throw CloudError(CloudError::Code::InvalidRequest, "these are too many players at once");
    // Goes through `playerIds`, not `leaving`, since one who stays in another group may still have
    // a login for this one. A login for another group is left alone.
    for (const Student& student : Student::ofPlayers(request, playerIds))
        if (student.groupId == groupId) student.remove(request);
    // From the note on, `putMember` refuses this id and `isGone` bars writes to its progress.
    for (const std::string& playerId : leaving) {
        request.tree.remove({CloudNodes::players, request.userId, playerId});
        noteDeletion(request, playerId);
    }
}

Json getAssignedGroups(Request& request, const Json& data) {
    demand(!request.userId.empty());
    const std::string owner = data.at("ownerId");
    if (owner == request.userId)
        return {{"success", true}, {"groups", request.tree.get({CloudNodes::groups, owner})}};
    const auto student = Student::find(request, request.userId);
    if (!student || student->disabled || student->ownerId != owner) return {{"success", false}};
    // The same form as an owner gets, an object keyed by group id, but with the one group of the
    // login. If that group is gone the object stays empty, as a null never goes in.
    Json groups = Json::object();
    if (Json group = request.tree.get({CloudNodes::groups, owner, student->groupId}); !group.is_null())
        groups[student->groupId] = std::move(group);
    return {{"success", true}, {"groups", groups}};
}

Json updatePlayerGroup(Request& request, const Json& data) {
    const engine::CloudPath group{CloudNodes::groups, demandAdult(request), data.at("groupId")};
    demandNode(request, group);
    request.tree.update(group, data.at("updates"));
    return success();
}

Json deletePlayerGroup(Request& request, const Json& data) {
    const std::string& owner = demandAdult(request);
    const std::string groupId = data.at("groupId");
    const engine::CloudPath members{CloudNodes::groupMembers, owner, groupId};
    std::set<std::string> playerIds;
    // Kept in a variable because `items()` only refers to the value that it goes through.
    const Json before = request.tree.get(members);
    for (auto& member : before.items()) playerIds.insert(member.key());
    // Comes first because it throws where too many would leave, and then the group and its list
    // must still be whole.
    forgetMembers(request, groupId, playerIds);
    request.tree.remove(members);
    request.tree.remove({CloudNodes::groups, owner, groupId});
    noteDeletion(request, groupId);
    return success();
}

Json createPlayerGroupMember(Request& request, const Json& data) {
    // `putMember` writes under the caller's id without asking who that is, so this check has to
    // come before it.
    demandOwner(request, data, "ownerId");
    putMember(request, data.at("groupId"), data.at("playerId"), data.at("updates"));
    return success();
}

Json updatePlayerGroupMember(Request& request, const Json& data) {
    const engine::CloudPath member{CloudNodes::groupMembers, demandOwner(request, data, "ownerId"),
                                   data.at("groupId"), data.at("playerId")};
    // Asks for the member itself, where `putMember` asks only for the group: this call changes a
    // member and must not make one.
    demandNode(request, member);
    request.tree.update(member, data.at("updates"));
    return success();
}

Json deletePlayerGroupMember(Request& request, const Json& data) {
    const std::string groupId = data.at("groupId"), playerId = data.at("playerId");
    // Without a group, `countMembers` would leave a node there with nothing but a `memberCount` in
    // it.
    demandNode(request, {CloudNodes::groups, demandOwner(request, data, "ownerId"), groupId});
    forgetMembers(request, groupId, {playerId});
    request.tree.remove({CloudNodes::groupMembers, request.userId, groupId, playerId});
    countMembers(request, groupId);
    return success();
}

}  // namespace

// The owner is an argument because `isGone` takes it from a path, and the caller there may be a
// student.
bool isDeleted(Request& request, const std::string& ownerId, const std::string& id) {
    return !request.tree.get({CloudNodes::deleted, ownerId, id}).is_null();
}

void putMember(Request& request, const std::string& groupId, const std::string& playerId,
               const Json& fields) {
    demandNode(request, {CloudNodes::groups, request.userId, groupId});
    if (isDeleted(request, request.userId, playerId))
        throw CloudError(CloudError::Code::InvalidRequest, "this player was deleted");
    // The id goes in last, so it wins over a `playerId` that `fields` brought along.
    Json member = fields;
    member["playerId"] = playerId;
    request.tree.update({CloudNodes::groupMembers, request.userId, groupId, playerId}, member);
    countMembers(request, groupId);
}

Functions groupFunctions() {
    return {{"getAssignedGroups", getAssignedGroups},
            {"updatePlayerGroup", updatePlayerGroup},
            {"deletePlayerGroup", deletePlayerGroup},
            {"createPlayerGroupMember", createPlayerGroupMember},
            {"updatePlayerGroupMember", updatePlayerGroupMember},
            {"deletePlayerGroupMember", deletePlayerGroupMember}};
}

}  // namespace Kelvaro::Backend
