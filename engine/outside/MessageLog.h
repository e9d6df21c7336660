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
    static constexpr std::size_t longest = 12;
    static constexpr std::size_t longestBatch = 256 << 10;  // bytes; whoever sends more isn't heard

    struct Batch {
        std::string id;
        std::vector<std::string> texts;
    };

    explicit MessageLog(const Json& node);
    /// Once only, however often it is sent.
    Json with(const Batch& added);

    /// The id of the newest batch; empty where there is none.
    std::string latest() const { return batches.empty() ? "" : batches.back().id; }
    /// The texts of all batches behind the one that was the latest.
    std::vector<std::string> textsSince(const std::string& heard) const;
    /// Whether some of them are gone.
    bool hasLostSome(const std::string& heard) const;

    std::int64_t count = 0;  // of all that there have been, as far as one can trust it
    std::deque<Batch> batches;
};

}  // namespace engine
