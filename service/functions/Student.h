#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "service/functions/Functions.h"
#include "shared/PersonName.h"

namespace Kelvaro::Backend {

/// A login that a teacher made for one player, to be used at home. It is an account of its own, which
/// gets at that player and at nothing else of the teacher's. No app can read or write these records.
struct Student {
    std::string userId;
    std::string userName;
    std::string passwordHash;
    std::string ownerId, groupId, playerId;
    bool disabled = false;
    std::string wish;  // the request that the password was made for, as its device calls it

    /// In bytes: what a child may be called in any script, and a number behind it.
    static constexpr std::size_t longestNumber = 7, longestName = 4 * Kelvaro::longestName + longestNumber;

    static std::optional<Student> find(Request& request, const std::string& userId);
    /// As `isSameName` has it, or else as a keyboard without its accents writes it. No two share either.
    static std::optional<Student> named(Request& request, const std::string& userName);
    /// The same for all names that would find one student, whether there is one or not.
    static std::string sharedKey(const std::string& userName);
    /// Of a player of the caller's.
    static std::optional<Student> playing(Request& request, const std::string& playerId);
    /// Of these players of the caller's.
    static std::vector<Student> ofPlayers(Request& request, const std::set<std::string>& playerIds);
    static std::vector<Student> ofOwner(Request& request, const std::string& ownerId);
    /// Whether there are any of this owner's.
    static bool anyOfOwner(Request& request, const std::string& ownerId);

    void store(Request& request) const;
    /// With the account.
    void remove(Request& request) const;

    FIELDS(userId, userName, passwordHash, ownerId, groupId, playerId, disabled, wish)
};

}  // namespace Kelvaro::Backend
