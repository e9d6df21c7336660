#pragma once

#include <string>

namespace engine {

/// Whether something worked, and if not, why.
struct Outcome {
    std::string error;  // empty when it worked

    explicit operator bool() const { return error.empty(); }
};

}  // namespace engine
