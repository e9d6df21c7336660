#pragma once

#include "engine/cloud/DatabaseReference.h"
#include "engine/core/Event.h"
#include "playerdata/FIBResults.h"
#include "playerdata/groups/PlayerGroupStore.h"

namespace Kelvaro {

/// The groups with their copies in the cloud. Every request ends, and none fails with an exception.
class PlayerGroupCloud : public PlayerGroupStore {
public:
    using Done = engine::Task<FIBSaveResult>;
    using Json = engine::Json;

    using PlayerGroupStore::PlayerGroupStore;

    // Fetching. Where it fails, or takes longer than those seconds, what the device has stays.

    static constexpr double whileLookedAt = 5;

    /// The groups keep the members that are known.
    Done FetchPlayerGroups(double longest = whileLookedAt);
    Done FetchPlayerGroupMembers(std::string groupId, double longest = whileLookedAt);
    /// All groups with all members, so that the device has them without the network.
    engine::Task<void> fetchAll();
    /// The members of groups that have others than the device knows, such as new ones.
    engine::Task<void> fetchUnknownMembers();

    // Hearing of what other devices do.

    /// From now on this group's name and members are up to date, in place of those of the one before.
    void follow(const std::string& groupId);
    void followDeletions();
    void stopFollowing();

    engine::Event<> onMembersChanged;
    engine::Event<> onStarsChanged;
    /// A group or a player has been deleted, on this device or another.
    engine::Event<const std::string&> onDeleted;
    /// The service had lost groups or players, and has them again: it has gone back to a backup.
    engine::Event<> onBroughtBack;

    // Telling the cloud of a change to what is held, which is saved too. Without a connection they end
    // soon with that error, but the change gets there later.

    Done SavePlayerGroup(const PlayerGroup& playerGroup);
    Done UpdatePlayerGroup(const std::string& groupId, const Json& update);
    Done FIBDeletePlayerGroup(const std::string& groupId);
    Done SavePlayerGroupMember(const std::string& groupId, const PlayerGroupMember& member);
    Done UpdatePlayerGroupMember(const std::string& groupId, const std::string& playerId, const Json& update);
    Done FIBDeletePlayerGroupMember(const std::string& groupId, const std::string& playerId);

    // Having the service make a change, with all that follows from it: counts, logins, progress. They
    // need a connection and leave what is held as it is; fetch afterwards.

    Done UpdateFirebaseUserPlayerGroup(const std::string& groupId, const Json& updates);
    Done DeleteFirebaseUserPlayerGroup(const std::string& groupId);
    Done CreateFirebaseUserPlayerGroupMember(const std::string& groupId, const PlayerGroupMember& member);
    Done UpdateFirebaseUserPlayerGroupMember(const std::string& groupId, const std::string& playerId,
                                             const Json& updates);
    Done DeleteFirebaseUserPlayerGroupMember(const std::string& groupId, const std::string& playerId);

    /// Keeps a member's "totalStars_fablink" up to date: on the device, and in the cloud.
    void noteStars(const std::string& playerId, int stars);
    void sendStars(const std::string& playerId, int stars);

private:
    using Write = std::function<engine::Task<void>()>;
    /// A node that is listened to.
    struct Followed {
        std::optional<engine::DatabaseReference> node;
        int listening = 0;
        std::string groupId;
    };

    /// Those among `known` that the service neither has nor knows to be deleted.
    template <class Entries>
    engine::Task<Entries> lostAmong(Entries known, const Json& present, double longest) const;
    void takeName(const std::string& groupId, const engine::DataSnapshot& now);
    void takeNews(const std::string& groupId, const engine::DataSnapshot& members);
    void takeDeletions(const engine::DataSnapshot& deleted);
    static void stop(Followed& followed);
    bool isOwner() const;

    engine::Task<Json> GetFirebasePlayerGroups() const;
    engine::DatabaseReference groupNode(const std::string& groupId) const;
    engine::DatabaseReference membersNode(const std::string& groupId) const;
    Done write(Write start, const char* failure);
    Done call(const char* function, Json data, const char* failure) const;
    Json aboutMember(const std::string& groupId, const std::string& playerId,
                     const Json& updates = nullptr) const;

    Followed group_, members_, deletions_;
};

}  // namespace Kelvaro
