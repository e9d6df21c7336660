/*
 * Sends events and user properties to the app's own analytics and passes on what the other two
 * services can take. Calls enter through `KAmplitude`, which sorts them by the kind of value. What
 * goes on to Firebase or AppsFlyer has its name shortened on the way, and Firebase is skipped
 * until the game's services have reported ready.
 */
#include "app/outside/KelvaroAnalytics.h"

#include "app/GameManagerScript.h"
#include "app/startup/KelvaroManager.h"
#include "engine/analytics/Analytics.h"

namespace Kelvaro {

using engine::analytics;
using engine::Json;

namespace {

bool isFirebaseListening() {
    const auto& game = GameManagerScript::instance;
    // Ready alone isn't enough: `OutsideServices::check` also reports ready after a failure, but
    // turns the module off.
    return KelvaroManager::EnableFirebaseAnalyticsModule && game && game->services.firebaseReady;
}

}  // namespace

void KelvaroAnalytics::KAmplitude::logEvent(const std::string& evt, Json properties) {
    // Asked before the properties are moved away below.
    if (properties.is_null()) {
        KFirebase::logEvent(evt);
        KAppsFlyer::logEvent(evt);
    }
    analytics().log(evt, std::move(properties));
}

void KelvaroAnalytics::KAmplitude::setUserProperty(const std::string& property, const Json& value) {
    analytics().userProperties[property] = value;
    if (value.is_boolean()) {
        KFirebase::setUserProperty(property, value.get<bool>() ? "True" : "False");
    } else if (value.is_string() || value.is_number_integer()) {
        const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        KFirebase::setUserProperty(property, text);
        // AppsFlyer gets the property as an event that carries its own name and value. Fractions
        // match no branch and go no further than the line at the top.
        KAppsFlyer::logEvent(property, {{property, text}});
    }
}

void KelvaroAnalytics::KAmplitude::addUserProperty(const std::string& property, const Json& amount) {
    analytics().addToUserProperty(property, amount);
}

void KelvaroAnalytics::KAmplitude::setUserId(const std::string& userId) {
    // Firebase isn't told the id.
    analytics().userId = analytics().of(KAppsFlyer::service).userId = userId;
}

void KelvaroAnalytics::KFirebase::logEvent(const std::string& eventName, Json parameters) {
    if (isFirebaseListening())
        analytics().of(service).log(fixPropertyOrEventName(eventName), std::move(parameters));
}

void KelvaroAnalytics::KFirebase::setUserProperty(const std::string& propertyName,
                                                  const std::string& property) {
    if (isFirebaseListening())
        analytics().of(service).userProperties[fixPropertyOrEventName(propertyName)] = property;
}

void KelvaroAnalytics::KFirebase::SetAnalyticsCollectionEnabled(bool enabled) {
    // Doesn't ask whether Firebase is ready; `OutsideServices::StartFirebase` calls it only once
    // it is.
    if (KelvaroManager::EnableFirebaseAnalyticsModule) analytics().of(service).options["collects"] = enabled;
}

void KelvaroAnalytics::KAppsFlyer::logEvent(const std::string& eventName, Json eventValues) {
    analytics().of(service).log(fixPropertyOrEventName(eventName), std::move(eventValues));
}

std::string KelvaroAnalytics::fixPropertyOrEventName(std::string nameToFix) {
    constexpr std::size_t longest = 24;
    std::ranges::replace_if(
        nameToFix, [](char c) { return c == ' ' || c == '.'; }, '_');
    // One less than would fit: the services know the long names by that beginning.
    if (nameToFix.size() > longest) nameToFix.resize(longest - 1);
    return nameToFix;
}

}  // namespace Kelvaro
