#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/localization/Worded.h"
#include "app/road/Ask.h"

// What the account screens say to an adult.

namespace Kelvaro {

std::string nameTooLongText();
/// For a reset mail that nobody has sent, as there is no mail server.
std::string letterKeptText();
/// The same for a change to the account, which may only need an adult to sign in again.
std::string refusedText();
/// Below a list that could not be fetched.
std::string notUpToDateText();
/// For a request that ended with this error: `otherwise`, unless there is something better to say.
std::string reasonFor(const std::optional<std::string>& error, const std::string& otherwise);

/// `askFirst`, with a red button that does it.
void askBeforeDeleting(const std::string& question, std::function<void()> confirmed);
/// Why a change to the account has failed with this error.
void showRefusal(const std::optional<std::string>& error);

}  // namespace Kelvaro
