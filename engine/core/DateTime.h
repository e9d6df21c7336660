#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json_fwd.hpp>

namespace engine {

class Reader;

/// A moment in UTC, to a ten-millionth of a second, within the years from 1 to 9999: no way leads out of
/// them. The moment of the present frame is `Time::date`.
class DateTime {
public:
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    using Clock = std::chrono::sys_time<Ticks>;

    /// The first moment of the year 1.
    constexpr DateTime() = default;
    template <class Duration>
    constexpr explicit DateTime(std::chrono::sys_time<Duration> moment)
        : moment_(std::clamp(std::chrono::floor<Ticks>(moment), first(), last())) {}

    /// "2024-05-01", with or without a time, a fraction, and "Z" or a zone such as "+02:00".
    static std::optional<DateTime> parse(std::string_view text);

    /// "2024-05-01T08:30:00.0000000Z"
    std::string text() const;
    /// "2024-05-01T08:30:00Z": no more digits than it needs.
    std::string shortText() const;
    /// By a pattern of "yyyy", "MM", "dd", "HH", "mm" and "ss".
    std::string text(std::string_view pattern) const;

    Clock moment() const { return moment_; }
    DateTime plus(double seconds) const;
    double secondsSince(const DateTime& earlier) const;
    auto operator<=>(const DateTime&) const = default;

private:
    static constexpr Clock first() { return std::chrono::sys_days(std::chrono::year(1) / 1 / 1); }
    static constexpr Clock last() {
        return std::chrono::sys_days(std::chrono::year(10000) / 1 / 1) - Ticks(1);
    }

    Clock moment_ = first();
};

void readField(const nlohmann::ordered_json& from, DateTime& to, Reader& reader);
void writeField(const DateTime& from, nlohmann::ordered_json& to);

}  // namespace engine
