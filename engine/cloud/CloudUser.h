#pragma once

#include <string>

namespace engine {

/// Who is signed in to the outside services.
struct CloudUser {
    std::string id;
    std::string email;
    bool isAnonymous = false;
};

}  // namespace engine
