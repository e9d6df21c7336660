#include "app/localization/Worded.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/cloud/Cloud.h"
#include "shared/AdultNotices.h"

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
        for (std::size_t place = text.rfind(gap); place != text.npos; place = text.rfind(gap, place - 1)) {
            text.replace(place, gap.size(), value);
            if (place == 0) break;
        }
    return text;
}

std::string somethingWentWrongText() { return worded("account_went_wrong", "Something went wrong"); }

std::string untrustedText() {
    return worded(
        "notice_untrusted",
        "This device doesn’t trust the certificate of the accounts’ server, and stays away from it. "
        "The children play on. First check this device’s date; if it is right, whoever looks after the "
        "server can help.");
}

std::string offlineText() {
    const engine::Cloud& cloud = engine::cloud();
    const AdultNotices* const notices = AdultNotices::find();
    if (const std::string slip = notices ? notices->about("settings") : ""; !slip.empty()) return slip;
    if (cloud.isUntrusted()) return untrustedText();
    if (!cloud.serverName().empty())
        return worded("account_server_away",
                      "The accounts’ server, {0}, can’t be reached. Please make sure that it is on, and that "
                      "this device is connected, and try again.",
                      cloud.serverName());
    return worded("account_offline",
                  "You are offline. Please make sure that you are connected to the internet and try again.");
}

}  // namespace Kelvaro
