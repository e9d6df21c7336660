#pragma once

#include <optional>
#include <string>

#include "engine/cloud/CloudBackend.h"

namespace engine {

/// Whether `path` is that node, or lies in it.
bool isWithin(const CloudPath& path, const CloudPath& node);
/// Whether a change of the one can be one of the other.
inline bool overlap(const CloudPath& one, const CloudPath& other) {
    return isWithin(one, other) || isWithin(other, one);
}

/// A short text that is another one for every other value.
std::string fingerprintOf(const Json& value);

/// None for what is no JSON, or is so deep, wide or large that it would hold up whoever reads it.
std::optional<Json> parseCloudJson(const std::string& text, std::size_t mostValues = 200'000);

}  // namespace engine
