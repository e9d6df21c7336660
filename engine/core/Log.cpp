/*
 * Sends each log line two ways: to the spdlog logger, and to a bounded queue that `takeLogLines`
 * empties. Everything passes through `writeLog`, which shortens account ids before either sees the
 * text. `logException` first joins an error and its nested causes into one line. `logToFile` adds
 * a file to the same logger, so lines written earlier are not in it.
 */
#include "engine/core/Log.h"

#include <sys/stat.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <deque>
#include <mutex>

#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

namespace engine {

namespace {

constexpr std::size_t linesKept = 4096;
std::mutex linesMutex;
std::deque<LogLine> lines;

// `rethrow_if_nested` throws the cause if there is one and otherwise returns, which ends the
// recursion. Three nested errors read "outer <- middle <- inner"; a cause that is no
// `std::exception` ends the chain as "unknown".
void addCauses(const std::exception& error, std::string& text) {
    try {
        std::rethrow_if_nested(error);
    } catch (const std::exception& cause) {
        text += fmt::format(" <- {}", cause.what());
        addCauses(cause, text);
    } catch (...) {
        text += " <- unknown";
    }
}

// Only the file's owner may read and write it. As a handler for each opening, this also covers the
// new file after a rotation.
void closeToOthers(const std::string& /*path*/, std::FILE* file) { fchmod(fileno(file), 0600); }

/// An account is known by an id such as "0f8fad5b-d9cb-469f-a165-70867728950e". Its first digits are enough
/// to follow it through the log.
std::string withoutIds(std::string text) {
    constexpr std::string_view form = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    constexpr std::size_t shown = 4;
    const auto fits = [](char c, char wanted) {
        return wanted == 'x' ? std::isxdigit(static_cast<unsigned char>(c)) != 0 : c == wanted;
    };
    for (auto place = text.begin();;) {
        place = std::search(place, text.end(), form.begin(), form.end(), fits);
        if (place == text.end()) return text;
        // Of the 36 characters the first 4 stay, so the id above becomes "0f8f…". Both edits
        // invalidate iterators, hence `place` is taken anew from each; the 3 added is the length
        // of the ellipsis in bytes.
        place = text.erase(place + shown, place + form.size());
        place = text.insert(place, {'\xE2', '\x80', '\xA6'}) + 3;  // "…"
    }
}

/// Standard output stays free for what a program has to say.
spdlog::logger& errorOutput() {
    // Made once, on the first call: spdlog refuses a second logger of the same name.
    static const auto logger = spdlog::stderr_color_mt("kelvaro");
    return *logger;
}

}  // namespace

void logToFile(const std::filesystem::path& file) {
    constexpr std::size_t mostBytes = 1 << 20, olderFiles = 1;
    spdlog::logger& logger = errorOutput();
    // The level is set on the terminal's sink, not on the logger, which would keep information
    // lines from the file as well.
    logger.sinks().front()->set_level(spdlog::level::warn);
    logger.flush_on(spdlog::level::info);  // the last lines before a crash matter most
    try {
        spdlog::file_event_handlers handlers;
        handlers.after_open = closeToOthers;
        logger.sinks().push_back(std::make_shared<spdlog::sinks::rotating_file_sink_mt>(
            file, mostBytes, olderFiles, /*rotate_on_open=*/false, handlers));
    } catch (const spdlog::spdlog_ex& error) {
        logWarning("No log is kept: {0}", error.what());
    }
}

void writeLog(LogLevel level, std::string text) {
    text = withoutIds(std::move(text));
    // Indexed by `LogLevel`, so the order must match that enum.
    constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                    spdlog::level::err, spdlog::level::critical};
    // The text goes in as a value, because braces in it would otherwise be read as placeholders.
    errorOutput().log(levels[int(level)], "{}", text);
    std::lock_guard lock(linesMutex);
    lines.push_back({level, std::move(text)});
    // Where nobody takes the lines, the 4097th pushes out the oldest.
    if (lines.size() > linesKept) lines.pop_front();
}

void logException(std::string_view where, const std::exception& error) {
    std::string text = fmt::format("{}: {}", where, error.what());
    addCauses(error, text);
    writeLog(LogLevel::Exception, std::move(text));
}

std::vector<LogLine> takeLogLines() {
    std::lock_guard lock(linesMutex);
    std::vector<LogLine> taken(std::make_move_iterator(lines.begin()), std::make_move_iterator(lines.end()));
    lines.clear();
    return taken;
}

}  // namespace engine
