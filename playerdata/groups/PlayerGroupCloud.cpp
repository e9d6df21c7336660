/*
 * Keeps the held groups in line with the cloud by fetching nodes, listening to them, writing them,
 * and calling functions of the service. A fetch reads first, has lostAmong sort out what the
 * service no longer has, checks that the same user is still signed in, and then replaces what is
 * held and saves it. Entries found lost are held on to and sent back. fetchAll sets the mark that
 * lostAmong needs, so until it has once run to its end, nothing counts as lost. CloudErrors end up
 * as error texts in the result.
 */
#include "playerdata/groups/PlayerGroupCloud.h"

#include "engine/core/Log.h"
#include "engine/files/Settings.h"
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
// Whose groups the device has as a service told them that also tells deletions. Before that, what it lacks is
// taken for deleted.
constexpr const char* deletionsKnownOf = "deletionsKnownOf";

FIBSaveResult endedWith(const std::string& error = {}) { return FIBSaveResult::Create(error, ""); }

}  // namespace

// A group and its members lie under two separate nodes, both filed by group id below the owner.
// Reading or writing one therefore leaves the other as it is.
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
    // A reply without "success" counts as a refusal, because the null default isn't equal to true.
    // Thrown as a CloudError, it ends in the catch of FetchPlayerGroups like a failed read, and
    // the held groups stay.
    if (!reply.contains("groups") || reply.value("success", Json()) != true)
        throw CloudError(CloudError::Code::PermissionDenied, "no groups are assigned");
    co_return reply.at("groups");
}

Done PlayerGroupCloud::FetchPlayerGroups(double longest) {
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    const engine::CloudUserRef user = session_.fib_currentUser;
    try {
        const Json present = co_await inTime(GetFirebasePlayerGroups(), longest);
        const PlayerGroups lost = co_await lostAmong(playerGroups, present, longest);
        // Both waits above may outlast a sign-out or a change of account. Without this check the
        // groups of one user could replace those of another and be saved in their file.
        if (!session_.isStill(user)) co_return endedWith(notSignedIn);
        const auto fetched = fromCloud<PlayerGroups>(present);
        // Starting from an empty map is what drops groups that were deleted elsewhere. The group
        // nodes are written without members, so these are carried over from the old map.
        // memberCount still comes from the cloud and may now differ from the members held, which
        // is how fetchUnknownMembers finds groups to fetch.
        const PlayerGroups known = std::exchange(playerGroups, {});
        for (auto [groupId, group] : fetched) {
            if (group.groupId.empty()) continue;  // a change that came after its group was deleted
            if (const PlayerGroup* before = known.get(groupId)) group.members = before->members;
            group.groupId = groupId;
            playerGroups[groupId] = std::move(group);
        }
        // A lost group returns with its held members, but SavePlayerGroup writes just the group's
        // own node. Its members get back when FetchPlayerGroupMembers finds them missing in turn.
        for (auto& [groupId, group] : lost) SavePlayerGroup(playerGroups[groupId] = group);
        SaveAllPlayerGroups();
        co_return endedWith();
    } catch (const CloudError& error) {
        engine::logInfo("UM.FetchPlayerGroups - failed: {0}", error.what());
        co_return endedWith(errorText(error, notLoaded));
    }
}

// The id is taken by value because it is used after waits, when the caller's string may be gone.
Done PlayerGroupCloud::FetchPlayerGroupMembers(std::string groupId, double longest) {
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    if (!TryGetPlayerGroup(groupId)) co_return endedWith(notLoaded);
    const engine::CloudUserRef user = session_.fib_currentUser;
    try {
        const engine::DataSnapshot node = co_await inTime(membersNode(groupId).get(), longest);
        // The group is looked up anew after each wait, since a fetch or deletion in between may
        // have moved or removed it. The pointer isn't kept across the wait in lostAmong, which
        // gets a copy of the members.
        const PlayerGroup* before = TryGetPlayerGroup(groupId);
        const auto lost =
            co_await lostAmong(before ? before->members : DictionaryPlayerGroupMember(), node.value, longest);
        PlayerGroup* group = TryGetPlayerGroup(groupId);
        if (!session_.isStill(user) || !group) co_return endedWith(notLoaded);
        group->SetMembers(fromCloud<DictionaryPlayerGroupMember>(node.value));
        // This must follow SetMembers, which clears the map. AddMember also brings memberCount up
        // to date. On the service's side the player is made again by its own function and not by a
        // plain write, and the result isn't waited for.
        for (auto& [playerId, member] : lost) {
            group->AddMember(member);
            CreateFirebaseUserPlayerGroupMember(groupId, member);
        }
        SaveAllPlayerGroups();
        onMembersChanged();
        // Told last, when the members are complete and saved, so listeners find those who were
        // brought back in the group.
        if (!lost.empty()) onBroughtBack();
        co_return endedWith();
    } catch (const CloudError& error) {
        engine::logInfo("UM.FetchPlayerGroupMembers - failed: {0}", error.what());
        co_return endedWith(errorText(error, notLoaded));
    }
}

engine::Task<void> PlayerGroupCloud::fetchAll() {
    const engine::CloudUserRef user = session_.fib_currentUser;
    const FIBSaveResult groups = co_await FetchPlayerGroups(patienceUnseen);
    if (!groups.Success() || !session_.isStill(user)) co_return;
    // The ids are copied because playerGroups may change during the waits below, which would break
    // an iteration over it.
    std::vector<std::string> groupIds;
    for (auto& [groupId, group] : playerGroups) groupIds.push_back(groupId);
    for (const std::string& groupId : groupIds) {
        const FIBSaveResult members = co_await FetchPlayerGroupMembers(groupId, patienceUnseen);
        if (!members.Success() || !session_.isStill(user)) co_return;
    }
    // Reached when the groups and the members of each one have been fetched, as a failure or a
    // change of user returns earlier. From here on, an entry that is held but missing in the cloud
    // must be either deleted or lost. The setting holds one user id, so the mark of another
    // account is replaced.
    if (isOwner()) engine::settings().setText(deletionsKnownOf, session_.fib_currentUserId());
}

engine::Task<void> PlayerGroupCloud::fetchUnknownMembers() {
    std::vector<std::string> groupIds;
    // The two differ when the cloud's count arrived with the group but its members haven't been
    // fetched since. With a count of 5 and 4 members held, the group is fetched; with 5 and 5 it
    // is left alone.
    for (auto& [groupId, group] : playerGroups)
        if (group.memberCount != int(group.members.size())) groupIds.push_back(groupId);
    for (const std::string& groupId : groupIds)
        if (!(co_await FetchPlayerGroupMembers(groupId, patienceUnseen)).Success()) co_return;
}

bool PlayerGroupCloud::isOwner() const {
    return session_.IsFIBUserSignedIn() && session_.fib_currentOwnerId() == session_.fib_currentUserId();
}

// Of the held entries A, B and C, let the service have A and list B as deleted: the first pass
// leaves B and C, the second leaves C, which is lost. An empty result means that whatever is
// missing may be dropped. An error while reading the deletions is thrown on to the fetch, which
// has changed nothing by then.
template <class Entries>
Task<Entries> PlayerGroupCloud::lostAmong(Entries known, const Json& present, double longest) const {
    const auto missing = [](const Entries& entries, const Json& node) {
        Entries rest;
        for (auto& [id, entry] : entries)
            if (!node.contains(id)) rest[id] = entry;
        return rest;
    };
    known = missing(known, present);
    // The list of deletions is read just when something is missing, the user owns the groups, and
    // fetchAll has completed for this user. Otherwise the missing entries are taken for deleted,
    // without another request.
    if (known.empty() || !isOwner() ||
        engine::settings().text(deletionsKnownOf) != session_.fib_currentUserId())
        co_return Entries();
    const engine::DataSnapshot deleted =
        co_await inTime(session_.GetOwnerReference(CloudNodes::deleted).get(), longest);
    co_return missing(known, deleted.value);
}

// Hearing of what other devices do

void PlayerGroupCloud::stop(Followed& followed) {
    if (followed.node) followed.node->stopListening(followed.listening);
    // Resetting makes a second stop do nothing. It also empties groupId, so that follow can start
    // again with the same group.
    followed = {};
}

void PlayerGroupCloud::stopFollowing() {
    stop(group_);
    stop(members_);
    stop(deletions_);
}

void PlayerGroupCloud::follow(const std::string& groupId) {
    // The id is set further down, once a user is known to be signed in. A call made while signed
    // out therefore leaves it empty, and a later call for the same group isn't turned away here.
    // An empty id ends whatever was followed.
    if (members_.groupId == groupId) return;
    stop(group_);
    stop(members_);
    if (!session_.IsFIBUserSignedIn() || groupId.empty()) return;
    members_ = {membersNode(groupId), 0, groupId};
    members_.listening = members_.node->listen(
        session_.owner(), [this, groupId](const engine::DataSnapshot& now) { takeNews(groupId, now); });
    if (!isOwner()) return;
    group_ = {groupNode(groupId), 0, groupId};
    group_.listening = group_.node->listen(
        session_.owner(), [this, groupId](const engine::DataSnapshot& now) { takeName(groupId, now); });
}

void PlayerGroupCloud::takeName(const std::string& groupId, const engine::DataSnapshot& now) {
    PlayerGroup* group = TryGetPlayerGroup(groupId);
    if (!group || !now.value.is_object()) return;
    const std::string name = fromCloud<PlayerGroup>(now.value).name;
    // The exchange stores the new name and gives back the old one. If they are equal, there is
    // neither a save nor an event, so news that repeats what is held goes no further.
    if (name.empty() || std::exchange(group->name, name) == name) return;
    SaveAllPlayerGroups();
    onMembersChanged();
}

/// Who is missing may have been lost; a fetch finds that out.
void PlayerGroupCloud::takeNews(const std::string& groupId, const engine::DataSnapshot& members) {
    PlayerGroup* group = TryGetPlayerGroup(groupId);
    if (!members.error.empty() || !group) return;
    // Compared as JSON, which leaves out the login fields, so a difference in those alone isn't
    // taken for news.
    const Json before = toCloud(group->members);
    PlayerGroup heard;
    heard.SetMembers(fromCloud<DictionaryPlayerGroupMember>(members.value));
    // What is heard is laid over what is held, and a member missing from it stays. The login isn't
    // among the fields that are read, so it has to be copied from the known member or it would be
    // lost with each piece of news.
    for (auto [playerId, member] : heard.members) {
        if (const PlayerGroupMember* known = group->GetMember(playerId)) {
            member.remoteAccessEnabled = known->remoteAccessEnabled;
            member.remoteAccessUserName = known->remoteAccessUserName;
            member.remoteAccessPassword = known->remoteAccessPassword;
        }
        group->members[playerId] = member;
    }
    if (toCloud(group->members) == before) return;
    // Set by hand because the loop writes to the map directly. AddMember would have left known
    // members as they were.
    group->memberCount = int(group->members.size());
    SaveAllPlayerGroups();
    onMembersChanged();
}

void PlayerGroupCloud::followDeletions() {
    // Ends an earlier listening first, so that calling this twice doesn't have each deletion
    // handled twice.
    stop(deletions_);
    if (!isOwner()) return;
    deletions_.node = session_.GetOwnerReference(CloudNodes::deleted);
    deletions_.listening = deletions_.node->listen(
        session_.owner(), [this](const engine::DataSnapshot& now) { takeDeletions(now); });
}

void PlayerGroupCloud::takeDeletions(const engine::DataSnapshot& deleted) {
    if (!deleted.value.is_object()) return;
    bool hasChanged = false;
    // The keys are ids of groups and of players alike, so each is tried as both. The operator |=
    // evaluates its right side even when hasChanged is already true, which is needed for the
    // player to leave each group. onDeleted is raised for each listed id whenever the node is
    // heard, also for ids dealt with before, so listeners must bear repeats.
    for (const auto& entry : deleted.value.items()) {
        hasChanged |= DeletePlayerGroup(entry.key());
        for (auto& [groupId, group] : playerGroups) hasChanged |= group.RemoveMember(entry.key());
        onDeleted(entry.key());
    }
    if (!hasChanged) return;
    SaveAllPlayerGroups();
    onMembersChanged();
}

// Writing nodes

Done PlayerGroupCloud::write(Write start, const char* failure) {
    // Saved before the check for a user, so the device keeps the change even if the cloud can't be
    // told. Callers must therefore have changed what is held beforehand.
    SaveAllPlayerGroups();
    if (!session_.IsFIBUserSignedIn()) co_return endedWith(notSignedIn);
    try {
        // Nothing may be awaited before start(). The lambdas handed in refer to locals and
        // parameters of their callers, such as node in SavePlayerGroup, and those are gone once
        // the caller returns.
        co_await inTime(start());
        co_return endedWith();
    } catch (const CloudError& error) {
        co_return endedWith(errorText(error, failure));
    }
}

Done PlayerGroupCloud::SavePlayerGroup(const PlayerGroup& playerGroup) {
    Json node = toCloud(playerGroup);
    // Members have a node of their own; left in, they would be stored a second time inside the
    // group.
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
    // Ends at once with a finished task and, unlike write, saves nothing, because the held groups
    // haven't changed.
    if (!session_.IsFIBUserSignedIn()) return Done::of(endedWith(notSignedIn));
    return callToChange(function, std::move(data), failure);
}

Json PlayerGroupCloud::aboutMember(const std::string& groupId, const std::string& playerId,
                                   const Json& updates) const {
    Json data{{"ownerId", session_.fib_currentOwnerId()}, {"groupId", groupId}, {"playerId", playerId}};
    // Without updates the key is left out, as for a deletion. When a member is created, their
    // whole record travels under this same key.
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
    // An unchanged count ends here without a save or an event. For a player in several groups, the
    // entry in the current group is changed, or else the one in the first group that has them.
    if (!member || std::exchange(member->totalStars_fablink, stars) == stars) return;
    SaveAllPlayerGroups();
    onStarsChanged();
}

void PlayerGroupCloud::sendStars(const std::string& playerId, int stars) {
    const PlayerGroup* group = TryGetMemberFirstPlayerGroup(playerId);
    if (!group) return;
    // Finds the member by the same rule as the line above, so the device and the cloud change the
    // entry of the same group. The cloud is told even if the held count was already right.
    noteStars(playerId, stars);
    const engine::DatabaseReference member = membersNode(group->groupId).child(playerId);
    if (!isOwner()) {  // a student changes nothing else there
        member.child("totalStars_fablink").set(stars).then([](auto) {});
        return;
    }
    // A plain write would bring back a member who was deleted meanwhile.
    const auto withStars = [stars](Json member) -> std::optional<Json> {
        // Returning nothing leaves the node as it is: a deleted member is no object, and an equal
        // count needs no write. A transaction may run this again with a newer value, so it must
        // depend on nothing but its argument and stars.
        if (!member.is_object() || member["totalStars_fablink"] == stars) return std::nullopt;
        member["totalStars_fablink"] = stars;
        return member;
    };
    member.transact(withStars).then([](auto) {});
}

}  // namespace Kelvaro
