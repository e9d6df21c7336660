#pragma once

#include <string>

#include "engine/core/Describe.h"

namespace Kelvaro {

/// What is known of the account.
struct UData {
    std::string localeSetting;  // a language, or "Automatic"
    bool openingScreenShown = false;

    FIELDS(localeSetting, openingScreenShown)
};

}  // namespace Kelvaro
