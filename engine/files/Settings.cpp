#include "engine/files/Settings.h"

#include <algorithm>

#include "engine/files/Saves.h"

namespace engine {

namespace {
constexpr const char* fileName = "settings.json";
}

Settings::Settings() {
    saves().loadText(fileName, [this](const std::string& text) -> Reading {
        // Settings don't nest, and what nests deeply would overflow the stack as it is copied.
        auto keeps = [](int depth, Json::parse_event_t, Json&) { return depth <= 1; };
        Json read = Json::parse(text, keeps, /*allow_exceptions=*/false);
        if (!read.is_object() || !std::all_of(read.begin(), read.end(), std::mem_fn(&Json::is_primitive)))
            return {.error = "it holds no table of settings"};
        values_ = std::move(read);
        return {};
    });
}

int Settings::number(const std::string& key, int fallback) const {
    const auto found = values_.find(key);
    return found != values_.end() && found->is_number_integer() ? found->get<int>() : fallback;
}

std::string Settings::text(const std::string& key, const std::string& fallback) const {
    const auto found = values_.find(key);
    return found != values_.end() && found->is_string() ? found->get<std::string>() : fallback;
}

void Settings::set(const std::string& key, Json value) {
    Json& kept = values_[key];
    if (kept == value) return;
    kept = std::move(value);
    isChanged_ = true;
}

void Settings::remove(const std::string& key) { isChanged_ |= values_.erase(key) > 0; }

void Settings::save() {
    if (!std::exchange(isChanged_, false)) return;
    saves().saveText(
        fileName, [values = values_] { return values.dump(2, ' ', false, Json::error_handler_t::replace); });
}

}  // namespace engine
