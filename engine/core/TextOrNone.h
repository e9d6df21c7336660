#pragma once

#include <string>

namespace engine {

/// A text of a record that may be missing. In the app that is the same as empty; written, it is null.
struct TextOrNone : std::string {
    using std::string::string;
    TextOrNone(std::string text) : std::string(std::move(text)) {}
};

}  // namespace engine
