/*
 * Compares paths key by key, hashes values by their JSON text and sets bounds for parsing.
 */
#include "engine/cloud/CloudValues.h"

#include <algorithm>

#include "engine/core/JsonText.h"
#include "engine/core/Secure.h"

namespace engine {

bool isWithin(const CloudPath& path, const CloudPath& node) {
    // The size comes first because std::equal reads node.size() keys of the path. {"a", "b"} lies
    // in {"a"}, and every path lies in the empty one.
    return path.size() >= node.size() && std::equal(node.begin(), node.end(), path.begin());
}

std::string fingerprintOf(const Json& value) { return sha256(jsonText(value)); }

std::optional<Json> parseCloudJson(const std::string& text, std::size_t mostValues) {
    return parseUntrustedJson(text, /*deepest=*/64, /*widest=*/5'000, mostValues);
}

}  // namespace engine
