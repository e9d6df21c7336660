/*
 * Writes and reads the two dates of a device's sign, and judges by the cloud's clock whether the
 * device is still there.
 */
#include "engine/outside/Presence.h"

#include <nlohmann/json.hpp>

#include "engine/cloud/Cloud.h"

namespace engine {

namespace {

std::optional<DateTime> dateIn(const Json& sign, const char* key) {
    // Json::value throws on what is no object, hence the test first.
    const Json date = sign.is_object() ? sign.value(key, Json()) : Json();
    return date.is_string() ? DateTime::parse(date.get<std::string>()) : std::nullopt;
}

}  // namespace

Json Presence::json() const { return {{"since", since.shortText()}, {"seen", seen.shortText()}}; }

std::optional<Presence> Presence::read(const Json& sign) {
    // 35 seconds: a device may miss three signs in a row and still count as present.
    constexpr double secondsUntilGone = 3.5 * secondsBetween;
    const auto since = dateIn(sign, "since"), seen = dateIn(sign, "seen");
    // One that is far ahead would never go.
    if (!since || !seen || std::abs(cloud().now().secondsSince(*seen)) >= secondsUntilGone)
        return std::nullopt;
    return Presence{*since, *seen};
}

}  // namespace engine
