/*
 * Gives the wording of notices about accounts and connections, translated where possible and
 * otherwise in the English written here. The text functions choose a key and its English, some of
 * them by the state of the cloud, and worded turns the pair into the final text with its gaps
 * filled.
 */
#include "app/localization/Worded.h"

#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Pattern.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

std::string worded(const std::string& key, const std::string& english, const std::string& first,
                   const std::string& second) {
    std::string text;
    if (!KelvaroManager::InAppFablink && LocalizationManager::instance)
        text = LocalizationManager::instance->GetLocalizedValue(key);
    // Empty for an unknown key, without a manager, and with InAppFablink, so each of these ends in
    // the English text.
    if (text.empty()) text = english;
    // At once, so that a name with braces stays as it was typed.
    static const engine::Pattern gap("\\{[01]\\}");
    // The pattern matches nothing but "{0}" and "{1}", so whatever isn't the first gap is the
    // second.
    return gap.replaceAll(text, [&](const auto& found) { return found[0] == "{0}" ? first : second; });
}

std::string somethingWentWrongText() { return worded("account_went_wrong", "Something went wrong"); }

std::string untrustedText() {
    return worded(
        "notice_untrusted",
        "This device doesn’t trust the certificate of the accounts’ server, and stays away from it. "
        "The children play on. First check this device’s date; if it is right, whoever looks after the "
        "server can help.");
}

std::string otherServiceText() {
    return engine::cloud().isOnThisDevice()
               ? worded("notice_no_server",
                        "The accounts of before aren’t on this device. If they are on a server, its "
                        "address is missing here. All stars are kept on this device.")
               : worded(
                     "notice_other_service",
                     "The accounts’ server is another one than before, and knows nobody here. All stars "
                     "are kept on this device. If it is the right one, sign out. Then a login from school "
                     "works, and an account made anew with the same e-mail address gets its players back.");
}

// The order decides which cause is told when several hold: a notice about "settings" wins over an
// untrusted certificate, and that over a changed service. Only when none of them applies is the
// connection or the server itself named.
std::string offlineText() {
    const engine::Cloud& cloud = engine::cloud();
    const AdultNotices* const notices = AdultNotices::find();
    if (const std::string slip = notices ? notices->about("settings") : ""; !slip.empty()) return slip;
    if (cloud.isUntrusted()) return untrustedText();
    if (cloud.isOtherService()) return otherServiceText();
    // Mostly the device itself is online then.
    return cloud.serverName().empty()
               ? worded("account_offline",
                        "You are offline. Please make sure that you are connected to the internet and try "
                        "again.")
               : worded("account_server_away",
                        "The accounts’ server, {0}, can’t be reached. Please make sure that it is on, and "
                        "that this device is connected, and try again.",
                        cloud.serverName());
}

std::string whoWasAskedText() {
    const engine::Cloud& cloud = engine::cloud();
    if (cloud.isOnThisDevice())
        return worded("signin_asked_nobody",
                      "This device has no server’s address, and knows only the accounts that were made on "
                      "it. For a login from school, ask there for the address.");
    const std::string address = cloud.functionsAddress();
    // Cuts the address off before its path. The search for the slash starts behind "://", whose
    // own slashes would otherwise end it too early. Without a path, find gives npos and the
    // address stays whole.
    return worded("signin_asked", "The server that was asked is {0}.",
                  address.substr(0, address.find('/', address.find("://") + 3)));
}

}  // namespace Kelvaro
