#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <pugixml.hpp>

namespace Kelvaro::Notation {

/// A score or a page that can't be read, engraved or built. It says why; whoever knows the file names it.
struct NotationError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Throws a `NotationError` where the text isn't well-formed. Nothing outside the text is ever fetched.
pugi::xml_document GetXmlDocumentFromString(std::string_view text);
/// Without a declaration, one element a line.
std::string XmlDocumentToString(const pugi::xml_document& document, const char* indent = "");

/// Digits with a sign or without, and blanks around them; none for anything else.
std::optional<int> wholeNumber(std::string_view text);
/// The parts between any of the separators, empty ones too.
std::vector<std::string> splitAt(std::string_view text, std::string_view separators);

}  // namespace Kelvaro::Notation
