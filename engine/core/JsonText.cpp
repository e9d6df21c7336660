#include "engine/core/JsonText.h"

namespace engine {

std::optional<Json> parseUntrustedJson(const std::string& text, int deepest) {
    bool isTooDeep = false;
    auto keeps = [&](int depth, Json::parse_event_t, Json&) { return !(isTooDeep |= depth > deepest); };
    Json value = Json::parse(text, keeps, /*allow_exceptions=*/false);
    if (value.is_discarded() || isTooDeep) return std::nullopt;
    return std::make_optional(std::move(value));
}

std::string jsonText(const Json& value, int indent) {
    return value.dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace engine
