#include "engine/files/Settings.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {
constexpr const char* fileName = "settings.json";
}

Settings::Settings() {
    const auto content = files().read(fileName);
    if (!content) return;
    Json read = Json::parse(*content, nullptr, /*allow_exceptions=*/false);
    if (read.is_object())
        values_ = std::move(read);
    else
        files().setAside(fileName, "no table of settings");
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

Outcome Settings::save() {
    if (!isChanged_) return {};
    Outcome outcome = files().write(fileName, values_.dump(2, ' ', false, Json::error_handler_t::replace));
    isChanged_ = !outcome;
    if (!outcome) logError("The settings can't be saved: {0}", outcome.error);
    return outcome;
}

}  // namespace engine
