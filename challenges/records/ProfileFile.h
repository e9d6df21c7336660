#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "challenges/records/JUser.h"
#include "challenges/records/Nrbf.h"

namespace Kelvaro {

/// The bytes of "savedUsers.gd".
std::string writeProfiles(const std::vector<JUser>& users);
/// Throws an `Nrbf::Error` for anything but a list of profiles. Members that an older file lacks
/// read as empty.
std::vector<JUser> readProfiles(std::string_view bytes);

}  // namespace Kelvaro
