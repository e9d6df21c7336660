#pragma once

#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Service.h"
#include "engine/core/Type.h"

namespace engine {

/// Small things that the app remembers on this device, by key: whole numbers and texts. Flags are
/// kept as 1 and 0, dates as text.
class Settings : public Service<Settings> {
public:
    Settings();
    ~Settings() { save(); }

    bool has(const std::string& key) const { return values_.contains(key); }
    int number(const std::string& key, int fallback = 0) const;
    std::string text(const std::string& key, const std::string& fallback = {}) const;
    /// Only 1 reads as true.
    bool flag(const std::string& key, bool fallback = false) const { return number(key, fallback) == 1; }
    std::optional<DateTime> date(const std::string& key) const { return DateTime::parse(text(key)); }

    void setNumber(const std::string& key, int value) { set(key, value); }
    void setText(const std::string& key, const std::string& value) { set(key, value); }
    void setFlag(const std::string& key, bool value) { set(key, value ? 1 : 0); }
    void setDate(const std::string& key, const std::optional<DateTime>& value) {
        set(key, value ? value->text() : std::string());
    }
    void remove(const std::string& key);

    /// Sends the changes on their way to the disk; otherwise they go when the app ends.
    void save();

private:
    void set(const std::string& key, Json value);

    Json values_ = Json::object();
    bool isChanged_ = false;
};

inline Settings& settings() { return Settings::current(); }

}  // namespace engine
