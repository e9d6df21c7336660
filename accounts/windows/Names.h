#pragma once

#include <string>

// What is made of the names that people type.

namespace Kelvaro {

/// For badges and windows: "Tom-Erik Berg jr." gives "TE".
std::string createInitials(const std::string& names);
/// For a player's tile: three at most, and small letters stay small.
std::string createTileInitials(const std::string& names);
/// "class 4b" gives "c4b", "Blue Whales" gives "BW".
std::string createGroupInitials(const std::string& name);

/// What a student's login is to be called: "Anna_Maria Lund" gives "MariaLund".
std::string createSafeRemoteUserName(const std::string& userName);

/// The order of a list of names: capitals make no difference.
bool comesBefore(const std::string& name, const std::string& other);

}  // namespace Kelvaro
