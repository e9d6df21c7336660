/*
 * Picks the sentence an adult reads when a request to the accounts' service has failed or could do
 * only part of its work. `reasonFor` turns known errors into their own text and otherwise returns
 * the caller's fallback. The fallbacks for refused changes and stale lists pass through
 * `unlessLapsed`, which puts the state of the account or session before the general wording.
 * `showRefusal` joins the two and tells the result.
 */
#include "accounts/windows/Messages.h"

#include "engine/cloud/Cloud.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"
#include "shared/PersonName.h"

namespace Kelvaro {

namespace {

/// `otherwise`, unless all that it takes is that an adult signs in again.
std::string unlessLapsed(const std::string& otherwise) {
    // Asked before the session, because signing in again, as the lapsed text advises, would not
    // help with a deleted account.
    if (userManager().services.isAccountGone())
        return worded("account_gone", "This device’s account has been deleted.");
    return userManager().session.hasLapsed()
               ? worded("account_lapsed",
                        "The accounts’ service has signed this device out. Please sign in again first.")
               : otherwise;
}

}  // namespace

std::string nameTooLongText() {
    return worded("groups_name_too_long", "Please choose a shorter name, of {0} characters at most.",
                  std::to_string(longestName));
}

std::string letterKeptText() {
    const engine::Cloud& cloud = engine::cloud();
    if (!cloud.isOnThisDevice())
        return worded("signin_letter_there",
                      "The accounts’ server can’t send mail. If this address has an account, whoever looks "
                      "after it finds the letter with your link there.");
    // The folder is appended after the translated text, on a line of its own, so translations need
    // no placeholder for it.
    return worded("signin_letter_here",
                  "No mail server is set, so nothing was mailed. If this address has an account, the newest "
                  "file in "
                  "this folder has the link, which works while Kelvaro is open:") +
           '\n' + (cloud.localFile.parent_path() / "mail").string();
}

std::string refusedText() { return unlessLapsed(somethingWentWrongText()); }

std::string notUpToDateText() {
    return unlessLapsed(
        worded("groups_not_fetched", "The service could not be reached. This is what this device knows."));
}

// An empty `error` equals none of these codes, so it ends in `otherwise`, as an unknown code does.
std::string reasonFor(const std::optional<std::string>& error, const std::string& otherwise) {
    if (error == CloudErrors::noConnection) return offlineText();
    if (error == CloudErrors::tooManyAttempts)
        return worded("account_too_many_attempts", "Too many attempts, try again later");
    if (error == CloudErrors::noRoom)
        return worded("account_no_room",
                      "The accounts’ server has no room left. Whoever looks after it can help.");
    if (error == CloudErrors::deviceLocked)
        return worded("profile_locked",
                      "This device is locked to one student. The teacher's passcode opens it.");
    return otherwise;
}

// The fallback is worded before `reasonFor` looks at the error, so a lapsed session shows only
// where the error has no text of its own.
void showRefusal(const std::optional<std::string>& error) { tell(reasonFor(error, refusedText())); }

void askBeforeDeleting(const std::string& question, std::function<void()> confirmed) {
    auto& dialog = askFirst(question, std::move(confirmed));
    dialog.setConfirmButtonText(worded("groups_delete", "Delete"));
    // The colour takes channels from 0 to 1, hence the division of the byte values.
    dialog.changeConfirmColorToColor({0xE7 / 255.f, 0x5E / 255.f, 0x5E / 255.f});
}

}  // namespace Kelvaro
