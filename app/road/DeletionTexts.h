#pragma once

#include "app/localization/Worded.h"

/// What the deletion of an account takes, and how it went, now or found out later.
namespace Kelvaro::DeletionTexts {

/// Before it begins, where what was won without an account had gone into this one.
inline std::string earlierPlayToo() {
    return worded("deletion_earlier_play", "What was won here before there was an account goes, too.");
}
/// Where the account isn't only on this device.
inline std::string everywhere() {
    return worded("deletion_everywhere", "This goes for all your devices, not only for this one.");
}
inline std::string done() {
    return worded("deletion_done", "The account has been deleted, and all its players with it.");
}
/// While this device has still been signed in to it.
inline std::string elsewhere() {
    return worded("notice_session_gone",
                  "This device’s account has been deleted. The children can play on here. What they "
                  "won and made with it is gone once you sign out or use another account.");
}
inline std::string unanswered() {
    return worded(
        "deletion_unanswered",
        "No answer has come, so nobody knows yet whether the account has been deleted. Kelvaro keeps "
        "looking, and tells it on the start screen.");
}
inline std::string undone() {
    return worded(
        "deletion_undone",
        "The account is still there: the wish to delete it didn’t get through. It can be tried again.");
}
inline std::string refused() {
    return worded("deletion_refused",
                  "The account could not be deleted, and is still there. Please try later.");
}

}  // namespace Kelvaro::DeletionTexts
