#pragma once

#include <map>
#include <string>

namespace pugi {
class xml_node;
}

namespace Kelvaro::Notation {

/// Those of an SVG element, as they are written.
using Attributes = std::map<std::string, std::string>;

}  // namespace Kelvaro::Notation

namespace Kelvaro::Notation::NotationHelper {

inline constexpr int NO_INT_INDEX = -1;       // a note has no MIDI event
inline constexpr int INVALID_INT_INDEX = -2;  // its page doesn't say which

Attributes XmlNodeAttributeCollectionToAttributes(const pugi::xml_node& node);
std::string GetAttributeValue(const Attributes& attributes, const std::string& name,
                              const std::string& fallback);
/// Takes "1,000", "1e3" and "5.0" too. What is no whole number gives 0, and a line in the log.
int GetAttributeValueAsInt(const Attributes& attributes, const std::string& name,
                           const std::string& fallback);
/// What is no number gives 0.
double GetAttributeValueAsDouble(const Attributes& attributes, const std::string& name,
                                 const std::string& fallback);
/// Only "1" and "true" are true.
bool GetAttributeValueAsBool(const Attributes& attributes, const std::string& name,
                             const std::string& fallback);

}  // namespace Kelvaro::Notation::NotationHelper
