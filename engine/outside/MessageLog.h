#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/core/Type.h"

namespace engine {

/// The last few things that devices have sent, each with all the texts that were waiting there. Any device
/// may have written it, so what doesn't fit reads as empty.
struct MessageLog {
    static constexpr std::size_t longest = 12, mostBytes = 1 << 20;  // a server takes twice that

    struct Batch {
        std::string id;
        std::vector<std::string> texts;
    };

    explicit MessageLog(const Json& node);
    /// Once only, however often it is sent.
    Json with(const Batch& added);

    /// The texts of all batches after that many.
    std::vector<std::string> textsSince(std::int64_t heard) const;
    /// Whether some of them are gone.
    bool hasLostSome(std::int64_t heard) const { return heard < count - std::ssize(batches); }

    std::int64_t count = 0;  // of all that there have been
    std::deque<Batch> batches;
};

}  // namespace engine
