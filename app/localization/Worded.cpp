#include "app/localization/Worded.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"

namespace Kelvaro {

std::string worded(const std::string& key, const std::string& english, const std::string& first,
                   const std::string& second) {
    std::string text;
    if (!KelvaroManager::InAppFablink && LocalizationManager::instance)
        text = LocalizationManager::instance->GetLocalizedValue(key);
    if (text.empty()) text = english;
    // From the last gap to the first, so that a name with braces stays as it was typed.
    for (const auto& [gap, value] :
         {std::pair<std::string_view, const std::string&>{"{1}", second}, {"{0}", first}})
        if (const std::size_t place = text.find(gap); place != text.npos)
            text.replace(place, gap.size(), value);
    return text;
}

std::string offlineText() {
    return worded("account_offline",
                  "You are offline. Please make sure that you are connected to the internet and try again.");
}

}  // namespace Kelvaro
