#pragma once

#include <map>
#include <string>

#include "engine/cloud/web/WebRequest.h"

namespace engine {

/// Whether the address names this machine itself.
bool isLoopback(const std::string& url);
/// HTTPS, or plain HTTP that never leaves this machine.
bool isSafeAddress(const std::string& url);

/// "a=1&b=x%20y"
std::string formText(const WebFields& fields);
/// Nothing where the text is no such form.
std::map<std::string, std::string> parseForm(const std::string& text);

/// A small page in the app's colours. `content` is HTML.
std::string webPage(const std::string& heading, const std::string& content);
/// What each page is sent with: nobody may keep it, frame it or learn its address.
const WebFields& webPageHeaders();

}  // namespace engine
