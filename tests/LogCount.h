#pragma once

#include <algorithm>

#include "engine/core/Log.h"

/// What has been logged since the log was last looked at.
struct LogCount {
    const std::vector<engine::LogLine> lines = engine::takeLogLines();

    /// How many lines hold that text.
    long of(const std::string& text) const {
        return std::ranges::count_if(
            lines, [&](const auto& line) { return line.text.find(text) != std::string::npos; });
    }
};
