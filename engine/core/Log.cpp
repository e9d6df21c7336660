#include "engine/core/Log.h"

#include <deque>
#include <mutex>

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

namespace engine {

namespace {

constexpr std::size_t linesKept = 4096;
std::mutex linesMutex;
std::deque<LogLine> lines;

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

/// Standard output stays free for what a program has to say.
spdlog::logger& errorOutput() {
    static const auto logger = spdlog::stderr_color_mt("kelvaro");
    return *logger;
}

}  // namespace

void writeLog(LogLevel level, std::string text) {
    constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                    spdlog::level::err, spdlog::level::critical};
    errorOutput().log(levels[int(level)], "{}", text);
    std::lock_guard lock(linesMutex);
    lines.push_back({level, std::move(text)});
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
