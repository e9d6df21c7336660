#include "engine/files/Records.h"

namespace engine::detail {

std::string writeJson(const Json& json, JsonForm form) {
    return json.dump(form == JsonForm::Indented ? 2 : -1, ' ', false, Json::error_handler_t::replace);
}

Outcome readJson(const std::string& text, const std::function<void(const Json&, Reader&)>& read) {
    constexpr int deepest = 100;  // no record is; text from outside may be, to bring the app down
    auto guard = [](int depth, Json::parse_event_t, Json&) {
        if (depth > deepest) throw ReadError("too many brackets within each other");
        return true;
    };
    try {
        Reader reader("record", Reader::Unknown::Skipped);
        read(Json::parse(text, guard), reader);
        return {};
    } catch (const std::exception& error) {
        return {error.what()};
    }
}

}  // namespace engine::detail
