/*
 * Turns a value into text, either with the word for a note before it or by a number format of fmt.
 * Format logs its input, tries the note formats for text or a missing value, then a number format,
 * and otherwise returns the plain text.
 */
#include "app/localization/KelvaroProvider.h"

#include <strings.h>

#include "engine/core/Log.h"

namespace Kelvaro {

namespace {

/// As people read it, without a format.
std::string plainText(const engine::Value& value) {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* number = std::get_if<double>(&value)) return fmt::format("{}", *number);
    if (auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
    if (auto* vector = std::get_if<engine::Vec3>(&value))
        return fmt::format("({}, {}, {})", vector->x, vector->y, vector->z);
    return {};
}

}  // namespace

const KelvaroProvider* KelvaroProvider::GetFormat(const std::type_info& formatType) const {
    // type_info compares exactly, so asking for a base or derived class gives null.
    return formatType == typeid(KelvaroProvider) ? this : nullptr;
}

std::string KelvaroProvider::Format(const std::optional<std::string>& format, const engine::Value& argument,
                                    const KelvaroProvider* formatProvider) const {
    const bool isMissing = std::holds_alternative<std::monostate>(argument);
    engine::logInfo("Provider: {0}, Object: {1}, Format String: {2}",
                    formatProvider ? "KelvaroProvider" : "<null>", isMissing ? "<null>" : plainText(argument),
                    format.value_or("<null>"));
    const std::string text = plainText(argument);
    const bool isText = isMissing || std::holds_alternative<std::string>(argument);
    // The text "C" with "note" gives "Note C".
    if (format && format->starts_with("note") && isText) {
        if (strcasecmp(format->c_str(), "note") == 0) return "Note " + text;
        if (strcasecmp(format->c_str(), "note_with_addon") == 0)
            return "Note " + text + (useDoReMi ? " ()" : "");
    }
    // The format goes inside the braces: ".1f" becomes "{:.1f}" and turns 3.14 into "3.1". It is
    // put together at run time, hence fmt::runtime, and fmt throws on one that doesn't suit a
    // number.
    if (auto* number = std::get_if<double>(&argument); number && format && !format->empty())
        return fmt::format(fmt::runtime("{:" + *format + "}"), *number);
    return text;
}

}  // namespace Kelvaro
