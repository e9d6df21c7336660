/*
 * Hands events, user properties and the user id straight to the engine's analytics.
 */
#include "app/KelvaroAnalytics.h"

#include "engine/analytics/Analytics.h"

namespace Kelvaro {

void KelvaroAnalytics::KAmplitude::logEvent(const std::string& evt, engine::Json properties) {
    engine::analytics().log(evt, std::move(properties));
}

// A later value for the same property replaces the earlier one.
void KelvaroAnalytics::KAmplitude::setUserProperty(const std::string& property, const std::string& value) {
    engine::analytics().userProperties[property] = value;
}

void KelvaroAnalytics::KAmplitude::setUserId(const std::string& userId) {
    engine::analytics().userId = userId;
}

}  // namespace Kelvaro
