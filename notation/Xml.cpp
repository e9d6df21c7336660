/*
 * Parses and writes XML, and reads the small text formats found in its attributes: whole numbers
 * and separated lists.
 */
#include "notation/Xml.h"

#include <charconv>
#include <sstream>

#include <fmt/format.h>

namespace Kelvaro::Notation {

pugi::xml_document GetXmlDocumentFromString(std::string_view text) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(text.data(), text.size()); !result)
        throw NotationError(
            fmt::format("it isn't well-formed XML: {} at byte {}", result.description(), result.offset));
    return document;
}

std::string XmlDocumentToString(const pugi::xml_document& document, const char* indent) {
    std::ostringstream text;
    document.save(text, indent, pugi::format_indent | pugi::format_no_declaration);
    return std::move(text).str();
}

std::optional<int> wholeNumber(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    // In blank text nothing is found, so min() cuts it to nothing; from_chars then fails on the
    // empty rest and the result is none.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    // from_chars takes a minus sign but no plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Both checks are needed: the error covers missing digits and numbers too big for an int, the
    // end pointer rejects leftovers as in "12px".
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::vector<std::string> splitAt(std::string_view text, std::string_view separators) {
    std::vector<std::string> parts;
    // With <= a separator at the end still yields a last empty part: "a b " split at blanks gives
    // "a", "b" and "". Empty text gives one empty part, so the result is never empty.
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

}  // namespace Kelvaro::Notation
