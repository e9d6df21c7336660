#pragma once

#include <string>

#include "engine/core/Type.h"

namespace Kelvaro {

/// Through here goes all that the app reports about its use.
struct KelvaroAnalytics {
    /// What the app calls. It hands on to the other two what they can take.
    struct KAmplitude {
        /// Only events without properties reach the others.
        static void logEvent(const std::string& evt, engine::Json properties = {});
        /// Whole numbers and texts reach all; yes or no reaches Firebase too; lists and the like stay here.
        static void setUserProperty(const std::string& property, const engine::Json& value);
        static void addUserProperty(const std::string& property, const engine::Json& amount);
        static void setUserId(const std::string& userId);
    };

    /// Silent while its module is off or not yet ready.
    struct KFirebase {
        static constexpr const char* service = "Firebase";

        static void logEvent(const std::string& eventName, engine::Json parameters = {});
        static void setUserProperty(const std::string& propertyName, const std::string& property);
        static void SetAnalyticsCollectionEnabled(bool enabled);
    };

    struct KAppsFlyer {
        static constexpr const char* service = "AppsFlyer";

        static void logEvent(const std::string& eventName, engine::Json eventValues = {});
    };

    /// For the services that take no blanks, no points and at most 24 characters.
    static std::string fixPropertyOrEventName(std::string nameToFix);
};

}  // namespace Kelvaro
