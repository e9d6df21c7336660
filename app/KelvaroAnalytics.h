#pragma once

#include <string>

#include "engine/core/Type.h"

namespace Kelvaro {

/// Through here goes all that the app reports about its use.
struct KelvaroAnalytics {
    struct KAmplitude {
        static void logEvent(const std::string& evt, engine::Json properties = {});
        static void setUserProperty(const std::string& property, const std::string& value);
        static void setUserId(const std::string& userId);
    };
};

}  // namespace Kelvaro
