/*
 * Holds one account's groups in memory, answers who is in which of them, makes new groups and
 * players, and keeps the groups in a file. CreateOrLoadPlayerGroups has to run after the device's
 * current user has changed, as it settles both whose groups are held and where SaveAllPlayerGroups
 * writes them. While there is no file, saving does nothing. Making or deleting a group changes
 * memory alone, so the caller must save afterwards.
 */
#include "playerdata/groups/PlayerGroupStore.h"

#include "engine/core/Contains.h"
#include "engine/core/Random.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/cloud/Session.h"
#include "playerdata/device/DeviceAccounts.h"

namespace Kelvaro {

namespace {

constexpr const char* activeStatus = "active";

/// Of any hue, saturation and brightness.
std::string randomIconColor() {
    const float hue = engine::Random::real(0, 6), saturation = engine::Random::real(0, 1);
    const float brightness = engine::Random::real(0, 1);
    // Turns hue, saturation and brightness into one channel, with the hue running from 0 to 6. For
    // hue 0 and the other two at 1, channel(5) gives 1 while channel(3) and channel(1) give 0,
    // which is pure red.
    auto channel = [&](float offset) {
        const float place = std::fmod(offset + hue, 6.f);
        return brightness * (1 - saturation * std::clamp(std::min(place, 4 - place), 0.f, 1.f));
    };
    return engine::Color{channel(5), channel(3), channel(1)}.text();
}

}  // namespace

// Finding

PlayerGroup* PlayerGroupStore::TryGetPlayerGroupByName(const std::string& name) {
    for (auto& [id, group] : playerGroups)
        if (group.name == name) return &group;
    return nullptr;
}

std::string PlayerGroupStore::TryGetFamilyPlayerGroupId() {
    const PlayerGroup* family = TryGetFamilyPlayerGroup();
    return family ? family->groupId : "";
}

bool PlayerGroupStore::hasPlayers() const {
    return std::any_of(playerGroups.begin(), playerGroups.end(),
                       [](const auto& entry) { return !entry.second.members.empty(); });
}

const PlayerGroupMember* PlayerGroupStore::TryGetFamilyDefaultPlayer() {
    const PlayerGroup* family = TryGetFamilyPlayerGroup();
    if (!family) return nullptr;
    const PlayerGroupMember* earliest = nullptr;
    // A missing date compares as less than any date, so a member without one counts as the
    // earliest. Among equal dates the first in the group's order stays.
    for (auto& [id, member] : family->members)
        if (!earliest || member.creationDate < earliest->creationDate) earliest = &member;
    return earliest;
}

PlayerGroup* PlayerGroupStore::GetCurrentPlayerGroup() {
    return TryGetPlayerGroup(device_.GetCurrentPlayerGroupId());
}

PlayerGroup* PlayerGroupStore::TryGetMemberFirstPlayerGroup(const std::string& playerId) {
    if (PlayerGroup* current = GetCurrentPlayerGroup(); current && current->IsMember(playerId))
        return current;
    for (auto& [id, group] : playerGroups)
        if (group.IsMember(playerId)) return &group;
    return nullptr;
}

PlayerGroupMember* PlayerGroupStore::GetMemberInAnyPlayerGroups(const std::string& playerId) {
    PlayerGroup* group = TryGetMemberFirstPlayerGroup(playerId);
    return group ? group->members.get(playerId) : nullptr;
}

std::string PlayerGroupStore::colorOf(const PlayerGroup& group, const std::string& playerId) {
    constexpr std::array colors{"#2F7FD6", "#E8792B", "#2E9E5B", "#D6407F", "#7A5AD8", "#1FA3A3",
                                "#C9A227", "#C23030", "#8A5A3C", "#5F6B7A", "#93BE2E", "#243B7A"};
    if (group.name != familyName) return group.iconColor;
    std::vector<const PlayerGroupMember*> members;
    for (auto& [id, member] : group.members) members.push_back(&member);
    // The order of creation decides who chooses first, and members without a date come before the
    // rest. A stable sort leaves equal dates in the group's order, so repeated calls give each
    // child the same colour.
    std::ranges::stable_sort(members, std::less(), &PlayerGroupMember::creationDate);
    std::map<std::string, std::string> childWith;  // by colour
    const auto firstFree = [&] {
        const auto free =
            std::ranges::find_if_not(colors, [&](auto color) { return childWith.contains(color); });
        // Once all twelve colours are taken, further children share the last one.
        return std::string(free == colors.end() ? colors.back() : *free);
    };
    // Members who already have a colour of the list claim it before free ones are given out. If
    // two have the same, emplace keeps the earlier child's claim. Say A and B both have "#E8792B"
    // and C has a colour outside the list: A keeps it, B gets "#2F7FD6", the first free one, and C
    // gets "#2E9E5B".
    for (const auto* member : members)
        if (engine::contains(colors, member->iconColor))
            childWith.emplace(member->iconColor, member->playerId);
    for (const auto* member : members) {
        const auto own = std::ranges::find(childWith, std::string(member->playerId),
                                           &std::pair<const std::string, std::string>::second);
        const std::string color = own == childWith.end() ? firstFree() : own->first;
        if (member->playerId == playerId) return color;
        // Each colour given out is noted before the next child's turn, so the walk can't stop at
        // the player asked for without first serving those before them.
        childWith.emplace(color, member->playerId);
    }
    return firstFree();
}

PlayerGroup PlayerGroupStore::FindRecentUsersPlayerGroup() {
    PlayerGroup recent;
    const LocalDeviceFileData* index = device_.TryGetLocalDeviceFileData();
    const LocalUserFileData* user = index ? index->TryFindCurrentLocalUserFileData() : nullptr;
    if (!user) return recent;
    for (auto& [playerId, file] : user->playerFiles) {
        if (!file.lastLoaded) continue;  // kept for the rest of a group
        // The held entry is preferred because it has the stars, date and status, while the
        // device's index supplies just a name and a colour.
        const PlayerGroupMember* known = GetMemberInAnyPlayerGroups(playerId);
        recent.AddMember(
            known ? *known
                  : PlayerGroupMember{.playerId = playerId, .name = file.name, .iconColor = file.iconColor});
    }
    return recent;
}

// Making

PlayerGroup PlayerGroupStore::CreatePlayerGroup(const std::string& name) const {
    return {.groupId = engine::createUuid(),
            .name = name,
            .ownerId = session_.fib_currentOwnerId(),
            .iconColor = randomIconColor(),
            .status = activeStatus};
}

PlayerGroup& PlayerGroupStore::CreateAndAddPlayerGroup(const std::string& name) {
    const PlayerGroup group = CreatePlayerGroup(name);
    return playerGroups[group.groupId] = group;
}

PlayerGroupMember PlayerGroupStore::CreatePlayerGroupMember(const std::string& name) {
    return {.creationDate = engine::Time::date,
            .playerId = engine::createUuid(),
            .name = name,
            .status = activeStatus,
            .iconColor = randomIconColor()};
}

// The file

PlayerGroups PlayerGroupStore::groupsIn(const std::string& file) {
    PlayerGroups groups;
    engine::saves().loadText(file, [&](auto& text) { return readRecordText(text, groups); });
    return groups;
}

void PlayerGroupStore::CreateOrLoadPlayerGroups() {
    // Returning here keeps changes in memory that haven't been saved; reading the file again would
    // undo them.
    if (device_.GetCurrentUserId() == userId_) return;
    userId_ = device_.GetCurrentUserId();
    file_ = userId_.empty() ? "" : device_.CurrentLocalUserPlayerGroupsFilePath();
    // With nobody signed in the groups are emptied, so nothing of the previous account remains.
    playerGroups = file_.empty() ? PlayerGroups() : groupsIn(file_);
}

void PlayerGroupStore::SaveAllPlayerGroups() const {
    if (!file_.empty())
        engine::saves().saveText(file_,
                                 [groups = playerGroups] { return engine::jsonText(toCloud(groups), 2); });
}

}  // namespace Kelvaro
