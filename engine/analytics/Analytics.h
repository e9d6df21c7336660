#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/core/Service.h"
#include "engine/core/Type.h"

namespace engine {

/// What one outside service has been told about the app's use.
class Reports {
public:
    struct Entry {
        std::string name;
        Json values;  // by name; null where there are none
    };

    Json options = Json::object();  // as it was started: its key, what it mustn't collect
    std::string userId;
    std::map<std::string, Json> userProperties;

    void log(std::string name, Json values = {});
    /// Numbers add up; anything else takes the place of what was there.
    void addToUserProperty(const std::string& name, const Json& amount);
    /// The newest few hundred, the latest last.
    const std::deque<Entry>& entries() const { return entries_; }

private:
    std::deque<Entry> entries_;
};

/// The door to the services that count the app's use: the main one, and further ones by name. Nothing
/// leaves this device; the main one's events of the last run can be read in "analytics.log", and what people
/// have answered, in whatever run, in "answers.log".
class Analytics : public Reports, public Service<Analytics> {
public:
    Reports& of(const std::string& service) { return further_[service]; }
    /// Without what is known of the user, which holds names and addresses.
    void writeLog() const;
    /// Adds them to all that was answered before.
    static void keepAnswers(const std::string& question, const Json& answers);

private:
    std::map<std::string, Reports> further_;
};

inline Analytics& analytics() { return Analytics::current(); }

}  // namespace engine
