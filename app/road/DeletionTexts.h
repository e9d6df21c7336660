#pragma once

#include "app/localization/Worded.h"

/// How the deletion of an account went, now or found out later.
namespace Kelvaro::DeletionTexts {

inline std::string done() {
    return worded("deletion_done", "The account has been deleted, and all its players with it.");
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
