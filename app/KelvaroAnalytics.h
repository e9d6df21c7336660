#pragma once

#include <string>

#include "engine/core/Type.h"

namespace Kelvaro {

/// Through here goes all that the app reports about its use.
struct KelvaroAnalytics {
    struct KAmplitude {
        static void logEvent(const std::string& evt, engine::Json properties = {});
    };
};

}  // namespace Kelvaro
