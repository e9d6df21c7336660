#pragma once

/// The names of nodes in the cloud database, as the app and the service behind it both know them.
namespace Kelvaro::CloudNodes {

constexpr const char* users = "users";                       // by user
constexpr const char* userData = "userData_fablink";         // in a user: the account with its main player
constexpr const char* players = "users-oldPlayers-fablink";  // by owner and player
constexpr const char* groups = "users-groups";               // by owner and group
constexpr const char* groupMembers = "users-groupMembers";   // by owner, group and player
constexpr const char* tunes = "zindle-tunes";  // by owner: where bands play together, one of these
constexpr const char *room = "room-1", *groupActivity = "groupActivity";

constexpr const char* deleted = "users-deleted";  // by owner and id: groups and players that are gone

/// All in which an account has a node of its own, under its id.
constexpr const char* ofAccount[] = {users, players, groups, groupMembers, tunes, deleted};

}  // namespace Kelvaro::CloudNodes
