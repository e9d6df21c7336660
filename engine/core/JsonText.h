#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Type.h"

namespace engine {

/// For text from outside, which may nest deeply enough to overflow the stack of whoever copies it. It takes
/// time in proportion to the text, whatever that holds.
/// None where it is no JSON, where a value lies within more than `deepest` brackets, and where an object has
/// more members or the whole more values than is allowed.
std::optional<Json> parseUntrustedJson(const std::string& text, std::size_t deepest,
                                       std::size_t widest = SIZE_MAX, std::size_t mostValues = SIZE_MAX);

/// Never fails: bytes that are no UTF-8 become the replacement character. Without `indent` it is one line.
std::string jsonText(const Json& value, int indent = -1);

/// Empty where the object has no such member, or it is no text.
std::string textIn(const Json& object, const char* member);

}  // namespace engine
