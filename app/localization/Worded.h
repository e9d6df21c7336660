#pragma once

#include <string>

namespace Kelvaro {

/// The dictionary's text of this key, with these in place of "{0}" and "{1}". The reading product speaks
/// English.
std::string worded(const std::string& key, const std::string& english, const std::string& first = {},
                   const std::string& second = {});

std::string somethingWentWrongText();
/// For a request that has found no connection.
std::string offlineText();
/// Why an account may not be known: one that was made on another device or by a school is known only to their
/// server.
std::string whoWasAskedText();
/// For a server that can't show who it is.
std::string untrustedText();
/// For one that isn't where this device's account was made.
std::string otherServiceText();

}  // namespace Kelvaro
