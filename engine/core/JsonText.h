#pragma once

#include <optional>
#include <string>

#include "engine/core/Type.h"

namespace engine {

/// For text from outside, which may nest deeply enough to overflow the stack of whoever copies it.
/// None where it is no JSON, or where a value lies within more than `deepest` brackets.
std::optional<Json> parseUntrustedJson(const std::string& text, int deepest);

/// Never fails: bytes that are no UTF-8 become the replacement character. Without `indent` it is one line.
std::string jsonText(const Json& value, int indent = -1);

}  // namespace engine
