#pragma once

#include <optional>

#include "engine/core/DateTime.h"
#include "engine/core/Type.h"

namespace engine {

/// A device's sign of life at a node of the database where several meet. Each sets its own anew every
/// `secondsBetween`.
struct Presence {
    static constexpr double secondsBetween = 10;

    DateTime since, seen;

    Json json() const;
    /// None for a device that has gone without a word, or for what is no such sign.
    static std::optional<Presence> read(const Json& sign);
};

}  // namespace engine
