#pragma once

#include <string>

#include "engine/core/Type.h"

namespace engine {

/// A text of a record that may be missing. In the app that is the same as empty; written, it is null.
struct TextOrNone : std::string {
    using std::string::string;
    TextOrNone(std::string text) : std::string(std::move(text)) {}
};

inline void writeField(const TextOrNone& from, Json& to) {
    if (!from.empty()) writeField(static_cast<const std::string&>(from), to);
}

}  // namespace engine
