#pragma once

#include <string>

namespace engine {

/// An e-mail address without blanks around it, and without signs that can't be seen: zero-width ones,
/// no-break spaces and direction marks come along when one is pasted.
std::string typedAddress(const std::string& text);
/// Capitals make no difference.
bool isSameAddress(const std::string& address, const std::string& other);

}  // namespace engine
