#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

namespace engine {

/// Who is signed in to the outside services.
struct CloudUser {
    /// One way in which the user can sign in.
    struct Provider {
        std::string providerId;  // "password", "google.com" …
        std::string email;

        FIELDS(providerId, email)
    };

    std::string id;
    std::string email;
    std::string displayName;
    bool isAnonymous = false;
    std::string providerId;  // of the service that keeps the account
    std::vector<Provider> providers;
    DateTime created, lastSignIn;

    FIELDS(id, email, displayName, isAnonymous, providerId, providers, created, lastSignIn)
};

using CloudUserRef = std::shared_ptr<const CloudUser>;

}  // namespace engine
