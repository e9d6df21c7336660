#pragma once

#include <exception>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

#include "engine/core/DateTime.h"
#include "engine/core/EnumNames.h"

namespace engine {

enum class LogLevel { Info, Warning, Error, Exception };

struct LogLine {
    LogLevel level;
    std::string text;
};

/// From now on the terminal gets only warnings and errors, and this file everything. When it has a megabyte
/// it makes room for a new one; the one before is kept. Call it before other threads log.
void logToFile(const std::filesystem::path& file);
/// Writes one line, from any thread.
void writeLog(LogLevel level, std::string text);
/// The message, and that of each error that caused it.
void logException(std::string_view where, const std::exception& error);

/// The lines written since the last call; only the newest few thousand are kept.
std::vector<LogLine> takeLogLines();

namespace detail {
/// Flags are written "True" and "False", choices by name, a missing date as nothing.
template <class T>
decltype(auto) logValue(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return std::string_view(value ? "True" : "False");
    else if constexpr (std::is_enum_v<T>)
        return EnumNames<T>::of(value);
    else if constexpr (std::is_same_v<T, DateTime>)
        return value.shortText();
    else if constexpr (std::is_same_v<T, std::optional<DateTime>>)
        return value ? value->shortText() : std::string();
    else
        return value;
}

template <class... Values>
std::string logText(std::string_view text, const Values&... values) {
    if constexpr (sizeof...(Values) == 0)
        return std::string(text);
    else
        return [&](const auto&... readable) {
            return fmt::vformat(text, fmt::make_format_args(readable...));
        }(logValue(values)...);
}
}  // namespace detail

/// `text` may hold "{0}", "{1}" … for the values.
template <class... Values>
void logInfo(std::string_view text, const Values&... values) {
    writeLog(LogLevel::Info, detail::logText(text, values...));
}

template <class... Values>
void logWarning(std::string_view text, const Values&... values) {
    writeLog(LogLevel::Warning, detail::logText(text, values...));
}

template <class... Values>
void logError(std::string_view text, const Values&... values) {
    writeLog(LogLevel::Error, detail::logText(text, values...));
}

}  // namespace engine
