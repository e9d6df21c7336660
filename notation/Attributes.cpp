/*
 * Copies the attributes of an XML element into a map and reads them as text, numbers or flags. The
 * typed readers go through `GetAttributeValue`, so a fallback stands in only for a missing
 * attribute and is parsed like any other text: a value of "abc" gives the number 0 even with the
 * fallback "5".
 */
#include "notation/Attributes.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

#include <pugixml.hpp>

#include "engine/core/Log.h"

namespace Kelvaro::Notation::NotationHelper {

namespace {

std::optional<double> anyNumber(std::string text) {
    // `from_chars` takes neither a leading plus nor separators, so they are removed wherever they
    // stand: "+1,000" becomes "1000".
    std::erase_if(text, [](char letter) { return letter == ' ' || letter == ',' || letter == '+'; });
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, which refuses "5px"; an empty text and "inf" are refused
    // too.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

}  // namespace

Attributes XmlNodeAttributeCollectionToAttributes(const pugi::xml_node& node) {
    Attributes attributes;
    for (const pugi::xml_attribute& attribute : node.attributes())
        attributes.emplace(attribute.name(), attribute.value());
    return attributes;
}

std::string GetAttributeValue(const Attributes& attributes, const std::string& name,
                              const std::string& fallback) {
    const auto found = attributes.find(name);
    return found == attributes.end() ? fallback : found->second;
}

int GetAttributeValueAsInt(const Attributes& attributes, const std::string& name,
                           const std::string& fallback) {
    const auto number = anyNumber(GetAttributeValue(attributes, name, fallback));
    // The range is checked before the cast, because casting a double that doesn't fit into an int
    // is undefined.
    if (number && *number == std::trunc(*number) && std::abs(*number) <= std::numeric_limits<int>::max())
        return int(*number);
    engine::logInfo("GetAttributeValueAsInt:{0} unable to parse", name);
    return 0;
}

double GetAttributeValueAsDouble(const Attributes& attributes, const std::string& name,
                                 const std::string& fallback) {
    return anyNumber(GetAttributeValue(attributes, name, fallback)).value_or(0);
}

bool GetAttributeValueAsBool(const Attributes& attributes, const std::string& name,
                             const std::string& fallback) {
    const std::string text = GetAttributeValue(attributes, name, fallback);
    return text == "1" || text == "true";
}

}  // namespace Kelvaro::Notation::NotationHelper
