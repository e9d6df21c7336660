#include "playerdata/groups/PlayerGroupCloud.h"

#include "engine/core/Log.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/cloud/CloudRequests.h"
#include "playerdata/cloud/Session.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using engine::CloudError;
using engine::Json;
using engine::Task;
using Done = PlayerGroupCloud::Done;

namespace {

constexpr const char* notSignedIn = "Not signed in";
constexpr const char* notLoaded = "Failed loading Firebase PlayerGroups Data";
constexpr double longestFetch = 5;  // seconds

FIBSaveResult endedWith(const std::string& error = {}) { return FIBSaveResult::Create(error, ""); }

}  // namespace

engine::DatabaseReference PlayerGroupCloud::groupNode(const std::string& groupId) const {
    return session_.GetOwnerReference(CloudNodes::groups).child(groupId);
}

engine::DatabaseReference PlayerGroupCloud::membersNode(const std::string& groupId) const {
    return session_.GetOwnerReference(CloudNodes::groupMembers).child(groupId);
}

// Fetching

/// Of another owner's groups the service tells those that are assigned to this user.
Task<Json> PlayerGroupCloud::GetFirebasePlayerGroups() const {
    const std::string ownerId = session_.fib_currentOwnerId();
    if (ownerId == session_.fib_currentUserId())
        co_return (co_await session_.GetOwnerReference(CloudNodes::groups).get()).value;
    const Json request{{"ownerId", ownerId}};
    const Json reply = co_await engine::cloud().call("getAssignedGroups", request);
    if (!reply.contains("groups") || reply.value("success", Json()) != true)
        throw CloudError(CloudError::Code::PermissionDenied, "no groups are assigned");
    co_return reply.at("groups");
}

Done PlayerGroupCloud::FetchPlayerGroups() {
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    const engine::CloudUserRef user = session_.fib_currentUser;
    try {
        const auto fetched =
            fromCloud<PlayerGroups>(co_await inTime(GetFirebasePlayerGroups(), longestFetch));
        if (!session_.isStill(user)) co_return endedWith(notSignedIn);
        const PlayerGroups known = std::exchange(playerGroups, {});
        for (auto [groupId, group] : fetched) {
            if (group.groupId.empty()) continue;  // a change that came after its group was deleted
            if (const PlayerGroup* before = known.get(groupId)) group.members = before->members;
            playerGroups[groupId] = std::move(group);
        }
        SaveAllPlayerGroups();
        co_return endedWith();
    } catch (const CloudError& error) {
        engine::logInfo("UM.FetchPlayerGroups - failed: {0}", error.what());
        co_return endedWith(errorText(error, notLoaded));
    }
}

Done PlayerGroupCloud::FetchPlayerGroupMembers(std::string groupId) {
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    if (!TryGetPlayerGroup(groupId)) co_return endedWith(notLoaded);
    const engine::CloudUserRef user = session_.fib_currentUser;
    try {
        const engine::DataSnapshot node = co_await inTime(membersNode(groupId).get(), longestFetch);
        PlayerGroup* group = TryGetPlayerGroup(groupId);
        if (!session_.isStill(user) || !group) co_return endedWith(notLoaded);
        group->SetMembers(fromCloud<DictionaryPlayerGroupMember>(node.value));
        SaveAllPlayerGroups();
        co_return endedWith();
    } catch (const CloudError& error) {
        engine::logInfo("UM.FetchPlayerGroupMembers - failed: {0}", error.what());
        co_return endedWith(errorText(error, notLoaded));
    }
}

// Writing nodes

Done PlayerGroupCloud::write(Write start, const char* failure) {
    SaveAllPlayerGroups();
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    try {
        co_await inTime(start());
        co_return endedWith();
    } catch (const CloudError& error) {
        co_return endedWith(errorText(error, failure));
    }
}

Done PlayerGroupCloud::SavePlayerGroup(const PlayerGroup& playerGroup) {
    Json node = toCloud(playerGroup);
    node.erase("members");
    return write([&] { return groupNode(playerGroup.groupId).set(node); }, "Could not save playergroup");
}

Done PlayerGroupCloud::UpdatePlayerGroup(const std::string& groupId, const Json& update) {
    return write([&] { return groupNode(groupId).update(update); }, "Could not save playergroups");
}

Done PlayerGroupCloud::FIBDeletePlayerGroup(const std::string& groupId) {
    return write([&] { return groupNode(groupId).remove(); }, "Could not delete playergroups");
}

Done PlayerGroupCloud::SavePlayerGroupMember(const std::string& groupId, const PlayerGroupMember& member) {
    return write([&] { return membersNode(groupId).child(member.playerId).set(toCloud(member)); },
                 "Could not save playergroup");
}

Done PlayerGroupCloud::UpdatePlayerGroupMember(const std::string& groupId, const std::string& playerId,
                                               const Json& update) {
    return write([&] { return membersNode(groupId).child(playerId).update(update); },
                 "Could not save playergroups");
}

Done PlayerGroupCloud::FIBDeletePlayerGroupMember(const std::string& groupId, const std::string& playerId) {
    return write([&] { return membersNode(groupId).child(playerId).remove(); },
                 "Could not delete playergroups");
}

// Calling functions

Done PlayerGroupCloud::call(const char* function, Json data, const char* failure) const {
    if (!session_.IsFIBUserSignedIn()) return Done::of(endedWith(notSignedIn));
    return callToChange(function, std::move(data), failure);
}

Json PlayerGroupCloud::aboutMember(const std::string& groupId, const std::string& playerId,
                                   const Json& updates) const {
    Json data{{"ownerId", session_.fib_currentOwnerId()}, {"groupId", groupId}, {"playerId", playerId}};
    if (!updates.is_null()) data["updates"] = updates;
    return data;
}

Done PlayerGroupCloud::UpdateFirebaseUserPlayerGroup(const std::string& groupId, const Json& updates) {
    return call("updatePlayerGroup", {{"groupId", groupId}, {"updates", updates}},
                "Could not update playergroups");
}

Done PlayerGroupCloud::DeleteFirebaseUserPlayerGroup(const std::string& groupId) {
    return call("deletePlayerGroup", {{"groupId", groupId}}, "Could not delete playergroups");
}

Done PlayerGroupCloud::CreateFirebaseUserPlayerGroupMember(const std::string& groupId,
                                                           const PlayerGroupMember& member) {
    return call("createPlayerGroupMember", aboutMember(groupId, member.playerId, toCloud(member)),
                "Could not created playergroups");
}

Done PlayerGroupCloud::UpdateFirebaseUserPlayerGroupMember(const std::string& groupId,
                                                           const std::string& playerId, const Json& updates) {
    return call("updatePlayerGroupMember", aboutMember(groupId, playerId, updates),
                "Could not update playergroups");
}

Done PlayerGroupCloud::DeleteFirebaseUserPlayerGroupMember(const std::string& groupId,
                                                           const std::string& playerId) {
    return call("deletePlayerGroupMember", aboutMember(groupId, playerId),
                "Could not delete playergroups member");
}

// Stars

void PlayerGroupCloud::noteStars(const std::string& playerId, int stars) {
    PlayerGroupMember* member = GetMemberInAnyPlayerGroups(playerId);
    if (member && std::exchange(member->totalStars_fablink, stars) != stars) SaveAllPlayerGroups();
}

void PlayerGroupCloud::sendStars(const std::string& playerId, int stars) {
    const PlayerGroup* group = TryGetMemberFirstPlayerGroup(playerId);
    if (!group) return;
    noteStars(playerId, stars);
    // A plain write would bring back a member who was deleted meanwhile.
    const auto withStars = [stars](Json member) -> std::optional<Json> {
        if (!member.is_object() || member["totalStars_fablink"] == stars) return std::nullopt;
        member["totalStars_fablink"] = stars;
        return member;
    };
    membersNode(group->groupId).child(playerId).transact(withStars).then([](auto) {});
}

}  // namespace Kelvaro
