/*
 * Collects named events and running sums about the user in memory, and turns them into text files
 * on request. writeLog hands over the entries held now, while keepAnswers reads what its file
 * holds and passes that on with one line more.
 */
#include "engine/analytics/Analytics.h"

#include "engine/core/JsonText.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"

namespace engine {

void Reports::log(std::string name, Json values) {
    constexpr std::size_t entriesKept = 500;
    entries_.push_back({std::move(name), std::move(values)});
    if (entries_.size() > entriesKept) entries_.pop_front();
}

void Reports::addToUserProperty(const std::string& name, const Json& amount) {
    // A name not seen before gets null here, which is no number, so the first amount is simply
    // stored. Two integers stay an integer; 2 and 0.5 give the real number 2.5.
    Json& value = userProperties[name];
    if (value.is_number_integer() && amount.is_number_integer())
        value = value.get<std::int64_t>() + amount.get<std::int64_t>();
    else if (value.is_number() && amount.is_number())
        value = value.get<double>() + amount.get<double>();
    else
        value = amount;
}

void Analytics::writeLog() const {
    if (entries().empty()) return;
    std::string text;
    for (const Entry& entry : entries())
        text += jsonText(Json{{"event", entry.name}, {"values", entry.values}}) + '\n';
    files().writeLater("analytics.log", std::move(text));
}

void Analytics::keepAnswers(const std::string& question, const Json& answers) {
    constexpr const char* file = "answers.log";
    const auto before = files().read(file);
    if (!before && files().exists(file)) return;  // what can't be read now may be read later
    const Json line{{"date", Time::date.shortText()}, {"question", question}, {"answers", answers}};
    files().writeLater(file, before.value_or("") + jsonText(line) + '\n');
}

}  // namespace engine
