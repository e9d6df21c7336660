#pragma once

#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/TextOrNone.h"
#include "engine/core/Type.h"

namespace Kelvaro {

/// What the devices of a group activity tell each other.
struct KelvaroPerformSharePlayJsonMessage {
    engine::TextOrNone senderId;
    std::string name;  // of the handler
    engine::TextOrNone contentType;
    std::string content;  // JSON, or empty
    std::optional<engine::DateTime> timestamp;
    std::string tune;    // that it is about
    std::string before;  // for a change of the scene: what that was, so that others' changes stay

    FIELDS(senderId, name, contentType, content, timestamp, tune, before)
};

}  // namespace Kelvaro
