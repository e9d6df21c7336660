#pragma once

#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

class DeviceAccounts;
class Session;

/// The current account's groups as this device knows them, and their file.
/// What the look-ups point at may move with any change or fetch: keep ids, not pointers.
class PlayerGroupStore {
public:
    static constexpr const char* familyName = "Family";

    PlayerGroupStore(DeviceAccounts& device, const Session& session) : device_(device), session_(session) {}

    PlayerGroups playerGroups;

    PlayerGroup* TryGetPlayerGroup(const std::string& groupId) { return playerGroups.get(groupId); }
    /// The first of that name.
    PlayerGroup* TryGetPlayerGroupByName(const std::string& name);
    PlayerGroup* TryGetFamilyPlayerGroup() { return TryGetPlayerGroupByName(familyName); }
    /// Empty where there is none.
    std::string TryGetFamilyPlayerGroupId();
    bool hasPlayers() const;
    /// The family's earliest member.
    const PlayerGroupMember* TryGetFamilyDefaultPlayer();
    PlayerGroup* GetCurrentPlayerGroup();
    /// The current group if the player is in it, else the first that has them.
    PlayerGroup* TryGetMemberFirstPlayerGroup(const std::string& playerId);
    PlayerGroupMember* GetMemberInAnyPlayerGroups(const std::string& playerId);
    /// Of a school's group all members have its colour. In a family each child has a clear one of its own;
    /// one who isn't in it yet gets one that is free.
    static std::string colorOf(const PlayerGroup& group, const std::string& playerId);
    /// Those who have played on this device, as a group without an id.
    PlayerGroup FindRecentUsersPlayerGroup();

    // These change nothing but what is held.

    PlayerGroup CreatePlayerGroup(const std::string& name) const;
    PlayerGroup& CreateAndAddPlayerGroup(const std::string& name);
    bool DeletePlayerGroup(const std::string& groupId) { return playerGroups.erase(groupId) > 0; }
    /// In no group yet.
    static PlayerGroupMember CreatePlayerGroupMember(const std::string& name);

    /// Those in an account's file.
    static PlayerGroups groupsIn(const std::string& file);
    /// Takes the current account's file, unless its groups are the ones that are held.
    void CreateOrLoadPlayerGroups();
    void SaveAllPlayerGroups() const;

protected:
    DeviceAccounts& device_;
    const Session& session_;

private:
    std::string userId_, file_;  // whose groups are held, and where they are kept
};

}  // namespace Kelvaro
