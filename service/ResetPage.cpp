/*
 * Writes the mail with the reset link and answers the page behind it, both when it is opened and
 * when its form comes back. Each visit first asks whether the token still holds, then whether a
 * new password would end other logins, and only then shows the form or sets the password.
 * `ResetDesk` serves this page from a thread of its own, started by the first `open`.
 */
#include "service/ResetPage.h"

#include <fmt/format.h>

#include "engine/cloud/web/WebText.h"
#include "shared/PasswordRules.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

// The form names no target, so the browser posts it to the address it is on, with the token still
// in the query. `hint` and `warning` go in as markup.
std::string passwordForm(const std::string& hint, const std::string& warning) {
    return webPage("A new password",
                   "<p>" + hint +
                       R"(</p><p>At least 8 characters, with a capital letter and a digit from 1 to 9.</p>
<form method="post"><label>New password
<input name="password" type="password" minlength="8" autocomplete="new-password" required autofocus></label>)" +
                       warning + "<button>Save</button></form>");
}

}  // namespace

Mail resetMail(const std::string& appName, const std::string& to, const std::string& pagesAddress,
               const std::string& token) {
    return {to, "A new password for " + appName,
            fmt::format(
                "Hello,\n\nsomebody has asked for a new password for your {} account. Choose one here:\n\n"
                "{}{}?token={}\n\nThe link works once, within an hour. If it wasn't you who asked, there is "
                "nothing to do:\nyour password stays as it is.\n",
                appName, pagesAddress, resetPagePath, token)};
}

std::string resetPage(LocalCloud& service, const CloudCaller& caller, const std::string& token,
                      const std::string& form) {
    // Outside the `try`, so that the form shown after a failure still has the warning.
    std::string warning;
    try {
        if (!service.isResetOpen(caller, token))
            return webPage("This link no longer works",
                           "<p>It works once, within an hour. The app can send you a new one.</p>");
        // This only foretells. What really ended is known from `resetPassword`, and the last page
        // goes by that.
        if (service.wouldResetEndOthers(caller, token))
            warning =
                "<p>Saving turns off the logins that you have given to students. "
                "Turned on again, each gets a new password.</p>";
        if (form.empty())
            return passwordForm("Afterwards, sign in with it on each of your devices.", warning);
        const std::string password = parseForm(form)["password"];
        // The form's `minlength` covers the length alone, and only in the browser, so the rules
        // are checked here whatever was sent.
        if (!PasswordRules::metBy(password).areAllMet())
            return passwordForm("The password needs all three of these:", warning);
        const bool haveOthersEnded = service.resetPassword(caller, token, password);
        const char* const others = haveOthersEnded ? "<p>The logins that you had given to students are off "
                                                     "now. Turned on again, each gets a new password.</p>"
                                                   : "";
        return webPage("Your password is changed",
                       std::string("<p>You can now sign in with it in the app.</p>") + others);
    } catch (const CloudError&) {
        return passwordForm("That didn't work. Please try again.", warning);
    }
}

// The lock lets calls at the same time start only one port and thread; later ones get the same
// address. `service` has to be set before a visit comes. The thread uses `port_` without the lock,
// which works because it is never replaced, and because `thread_`, declared after it, is stopped
// and joined first.
std::string ResetDesk::open() {
    const std::lock_guard lock(mutex_);
    if (port_) return port_->address();
    port_ = std::make_unique<LoopbackPort>();
    thread_ = std::jthread([this](std::stop_token stop) {
        while (!stop.stop_requested())
            port_->receive([&](const LoopbackPort::Visit& visit) {
                const CloudCaller caller{.date = DateTime(std::chrono::system_clock::now())};
                return visit.path == resetPagePath
                           ? resetPage(*service, caller, parseForm(visit.query)["token"], visit.body)
                           : "";
            });
    });
    return port_->address();
}

}  // namespace Kelvaro::Backend
