#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Geometry.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/TextOrNone.h"

namespace Kelvaro {

/// One player, as a group lists them.
struct PlayerGroupMember {
    int totalStars_fablink = 0;  // in this app
    std::optional<engine::DateTime> creationDate;
    engine::TextOrNone playerId, name, status;
    engine::TextOrNone iconColor;  // "#RRGGBB"
    int totalStars = 0;            // in another app

    // The login with which the player plays at home. It is never written.
    bool remoteAccessEnabled = false;
    std::string remoteAccessUserName, remoteAccessPassword;

    int TotalStars() const { return totalStars_fablink; }
    std::optional<engine::Color> GetIconColor() const;

    FIELDS(totalStars_fablink, creationDate, playerId, name, status, iconColor, totalStars)
};

using DictionaryPlayerGroupMember = engine::OrderedMap<PlayerGroupMember>;

/// A family, or a class.
struct PlayerGroup {
    std::vector<std::string> admins;  // user ids
    engine::TextOrNone groupId, name, ownerId;
    engine::TextOrNone iconColor;  // "#RRGGBB"
    int memberCount = 0;           // known before the members are fetched
    engine::TextOrNone status;
    DictionaryPlayerGroupMember members;  // by player id; the cloud has them in a node of their own

    const PlayerGroupMember* GetMember(const std::string& playerId) const { return members.get(playerId); }
    bool IsMember(const std::string& playerId) const { return GetMember(playerId); }
    std::vector<std::string> memberIds() const;
    /// False for one without an id. One who is a member already stays as they are.
    bool AddMember(const PlayerGroupMember& member);
    bool RemoveMember(const std::string& playerId);
    void SetMembers(const DictionaryPlayerGroupMember& membersIn);

    std::optional<engine::Color> GetIconColor() const;
    void SetIconColor(engine::Color color) { iconColor = color.withAlpha(1).text(); }

    FIELDS(admins, groupId, name, ownerId, iconColor, memberCount, status, members)
};

/// By group id.
using PlayerGroups = engine::OrderedMap<PlayerGroup>;

}  // namespace Kelvaro
