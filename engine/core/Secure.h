#pragma once

#include <string>
#include <string_view>

namespace engine {

/// From the system, and never the same again: for tokens and ids, not for games.
std::string secureRandomBytes(std::size_t count);
/// A random id such as "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string createUuid();
/// 64 random hexadecimal digits that nobody can guess.
std::string createToken();
/// In hexadecimal digits.
std::string sha256(std::string_view text);
/// Salted, and slow on purpose: not for the main thread.
std::string hashPassword(std::string_view password);
bool matchesPassword(const std::string& hash, std::string_view password);
/// For a part of a web address: all but letters, digits and "-._~" becomes "%20" and the like.
std::string escapeForWeb(const std::string& text);

}  // namespace engine
