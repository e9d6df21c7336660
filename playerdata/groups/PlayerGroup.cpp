/*
 * Keeps a group's member map and its memberCount in step, since AddMember and RemoveMember set the
 * count from the map's size after a change. SetMembers empties both and refills them through
 * AddMember. Icon colours are held as text and parsed on request, and a text that can't be parsed
 * gives no colour.
 */
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

namespace {

std::optional<engine::Color> colorOf(const std::string& text) {
    engine::Color color;
    return engine::Color::parse(text, color) ? std::optional(color) : std::nullopt;
}

}  // namespace

std::optional<engine::Color> PlayerGroupMember::GetIconColor() const { return colorOf(iconColor); }

std::optional<engine::Color> PlayerGroup::GetIconColor() const { return colorOf(iconColor); }

std::vector<std::string> PlayerGroup::memberIds() const {
    std::vector<std::string> ids;
    for (auto& [playerId, member] : members) ids.push_back(playerId);
    return ids;
}

bool PlayerGroup::AddMember(const PlayerGroupMember& member) {
    if (member.playerId.empty()) return false;
    if (!IsMember(member.playerId)) members[member.playerId] = member;
    memberCount = int(members.size());
    return true;
}

bool PlayerGroup::RemoveMember(const std::string& playerId) {
    if (members.erase(playerId) == 0) return false;
    memberCount = int(members.size());
    return true;
}

void PlayerGroup::SetMembers(const DictionaryPlayerGroupMember& membersIn) {
    members.clear();
    memberCount = 0;
    // The loop works on copies, so the caller's map keeps its ids. An entry with an empty key is
    // dropped by AddMember.
    for (auto [playerId, member] : membersIn) {
        member.playerId = playerId;  // whatever the line says: a student may have written it
        AddMember(member);
    }
}

}  // namespace Kelvaro
