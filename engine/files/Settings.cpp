/*
 * Holds a flat table of values in memory, filled through Saves on construction and handed back to
 * it as a whole when something has changed. Saves has to exist before this is built and still when
 * it is destroyed, since the destructor saves.
 */
#include "engine/files/Settings.h"

#include <algorithm>

#include "engine/core/JsonText.h"
#include "engine/files/Saves.h"

namespace engine {

namespace {
constexpr const char* fileName = "settings.json";
}

Settings::Settings() {
    saves().loadText(fileName, [this](const std::string& text) -> Reading {
        auto read = parseUntrustedJson(text, /*deepest=*/1);
        // Checked before values_ is touched, so a text that is refused leaves the table as it was.
        if (!read || !read->is_object() ||
            !std::all_of(read->begin(), read->end(), std::mem_fn(&Json::is_primitive)))
            return {.error = "it holds no table of settings"};
        values_ = std::move(*read);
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
    // An absent key appears here as null, which equals no number or text, so its first value
    // counts as a change.
    Json& kept = values_[key];
    if (kept == value) return;
    kept = std::move(value);
    isChanged_ = true;
}

void Settings::remove(const std::string& key) { isChanged_ |= values_.erase(key) > 0; }

void Settings::save() {
    if (!std::exchange(isChanged_, false)) return;
    // The copy lets set() go on while the text is made on another thread.
    saves().saveText(fileName, [values = values_] { return jsonText(values, 2); });
}

}  // namespace engine
