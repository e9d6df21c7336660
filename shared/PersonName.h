#pragma once

#include <string>

namespace Kelvaro {

// The rules for every name that somebody types: a child's, a group's, a student's login.

/// Of characters; whoever types more is told.
constexpr int longestName = 40;
bool isTooLong(const std::string& name);

/// As it is kept: whole characters, one blank between words, and none around them. Empty where nothing
/// of it would be seen.
std::string cleanName(const std::string& typed);
/// The same text for all ways to write the same name.
std::string nameKey(const std::string& name);
/// Capitals, blanks and the way in which accents are written make no difference.
inline bool isSameName(const std::string& name, const std::string& other) {
    return nameKey(name) == nameKey(other);
}

}  // namespace Kelvaro
