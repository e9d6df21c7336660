/*
 * Turns moments into text and back, and does arithmetic on them in ticks of a ten-millionth of a
 * second. Parsing takes pieces off the front with a Scanner and checks their ranges before
 * building a moment; writing splits a moment into day and time of day. The constructor clamps to
 * the permitted years, which plus relies on and parse uses to detect dates outside them. JSON
 * fields go through parse and shortText, so no tick is lost.
 */
#include "engine/core/DateTime.h"

#include <charconv>
#include <cmath>

#include <fmt/format.h>

#include "engine/core/Type.h"

namespace engine {

namespace chrono = std::chrono;

namespace {

/// Takes pieces off the front of a text.
struct Scanner {
    std::string_view rest;

    // A mismatch takes nothing, so the caller can try another character.
    bool take(char expected) {
        if (rest.empty() || rest[0] != expected) return false;
        rest.remove_prefix(1);
        return true;
    }
    /// A number of exactly that many digits; -1 for anything else.
    int number(std::size_t digits) {
        // Nothing is taken on failure, and the -1 is left for the caller's range check to catch.
        int value = 0;
        if (rest.size() < digits) return -1;
        for (char c : rest.substr(0, digits)) {
            if (c < '0' || c > '9') return -1;
            value = value * 10 + c - '0';
        }
        rest.remove_prefix(digits);
        return value;
    }
    /// What follows the point, in ticks; digits beyond the seventh are dropped.
    std::int64_t fraction() {
        // ".25" gives 2 * 1,000,000 + 5 * 100,000 = 2,500,000 ticks. After seven digits the worth
        // is 0, so further digits are taken but add nothing.
        std::int64_t ticks = 0, worth = 1'000'000;
        for (; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1), worth /= 10)
            ticks += (rest[0] - '0') * worth;
        return ticks;
    }
};

bool isWithin(int value, int end) { return value >= 0 && value < end; }

}  // namespace

std::optional<DateTime> DateTime::parse(std::string_view text) {
    Scanner scanner{text};
    const int yearNumber = scanner.number(4);
    const bool hasMonth = scanner.take('-');
    const int monthNumber = scanner.number(2);
    const bool hasDay = scanner.take('-');
    const int dayNumber = scanner.number(2);
    const auto date = chrono::year(yearNumber) / monthNumber / dayNumber;
    // A month or day made from -1 has no dependable value, so the numbers are checked themselves.
    // ok() then catches days such as 2023-02-29.
    if (yearNumber < 1 || !hasMonth || !hasDay || monthNumber < 1 || dayNumber < 1 || !date.ok()) return {};
    Clock moment{chrono::sys_days(date)};
    if (scanner.take('T') || scanner.take(' ')) {
        const int hour = scanner.number(2);
        const bool hasMinute = scanner.take(':');
        const int minute = scanner.number(2);
        // Seconds may be left out, but a colon without two digits after it yields -1 and is
        // refused.
        const int second = scanner.take(':') ? scanner.number(2) : 0;
        if (!hasMinute || !isWithin(hour, 24) || !isWithin(minute, 60) || !isWithin(second, 60)) return {};
        moment += chrono::hours(hour) + chrono::minutes(minute) + chrono::seconds(second);
        if (scanner.take('.')) moment += Ticks(scanner.fraction());
        const bool isAhead = scanner.take('+');
        if (isAhead || scanner.take('-')) {
            const int zoneHour = scanner.number(2);
            scanner.take(':');
            const int zoneMinute = scanner.number(2);
            if (!isWithin(zoneHour, 24) || !isWithin(zoneMinute, 60)) return {};
            const auto zone = chrono::hours(zoneHour) + chrono::minutes(zoneMinute);
            // Clocks in a zone ahead of UTC show a later time, so 10:30+02:00 becomes 08:30.
            moment += isAhead ? -zone : zone;
        } else {
            // The Z is optional: a time without a zone is read as UTC.
            scanner.take('Z');
        }
    }
    // A zone may lead out of the years that can be written.
    const DateTime result(moment);
    // The constructor has clamped a moment outside the years, so inequality reveals it:
    // 0001-01-01T00:00+01:00 is refused. Leftover text is refused too.
    return scanner.rest.empty() && result.moment_ == moment ? std::optional(result) : std::nullopt;
}

std::string DateTime::text() const {
    // Digit by digit, as a player's record holds thousands of dates.
    std::string result = "0000-00-00T00:00:00.0000000Z";
    // Writes backwards from `end` and leaves the remaining zeros as padding: year 33 becomes
    // "0033".
    auto putBefore = [&](std::size_t end, std::int64_t number) {
        for (; number > 0 && end > 0; number /= 10) result[--end] = char('0' + number % 10);
    };
    // Rounding down matters before 1970, where counts are negative: truncation would give the
    // following day and a negative time.
    const auto today = chrono::floor<chrono::days>(moment_);
    const chrono::year_month_day date(today);
    const chrono::hh_mm_ss time(moment_ - today);
    putBefore(4, int(date.year()));
    putBefore(7, unsigned(date.month()));
    putBefore(10, unsigned(date.day()));
    putBefore(13, time.hours().count());
    putBefore(16, time.minutes().count());
    putBefore(19, time.seconds().count());
    putBefore(27, time.subseconds().count());
    return result;
}

std::string DateTime::shortText() const {
    std::string result = text();
    result.pop_back();
    // The point stops the erasing, so zeros of the seconds survive: "08:30:00.0000000" shrinks to
    // "08:30:00." and then loses the point.
    result.erase(result.find_last_not_of('0') + 1);
    if (result.back() == '.') result.pop_back();
    result += 'Z';
    return result;
}

std::string DateTime::text(std::string_view pattern) const {
    const auto today = chrono::floor<chrono::days>(moment_);
    const chrono::year_month_day date(today);
    const chrono::hh_mm_ss time(chrono::floor<chrono::seconds>(moment_ - today));
    const std::pair<std::string_view, std::int64_t> parts[] = {
        {"yyyy", int(date.year())},   {"MM", unsigned(date.month())}, {"dd", unsigned(date.day())},
        {"HH", time.hours().count()}, {"mm", time.minutes().count()}, {"ss", time.seconds().count()},
    };
    std::string result;
    while (!pattern.empty()) {
        std::size_t taken = 0;
        for (auto& [name, value] : parts)
            if (taken == 0 && pattern.starts_with(name)) {
                // The name's length is the width, so May under "MM" gives "05".
                result += fmt::format("{:0{}}", value, name.size());
                taken = name.size();
            }
        // Anything else is copied as it stands, a single "M" included. At least one character goes
        // each round, so the loop ends.
        if (taken == 0) result += pattern[taken++];
        pattern.remove_prefix(taken);
    }
    return result;
}

DateTime DateTime::plus(double seconds) const {
    constexpr double tenThousandYears = 3.2e11;
    // The bound exceeds the whole permitted span, yet its 3.2e18 ticks added to any moment still
    // fit 64 bits. fmin and fmax pass over NaN, which therefore leads to the last moment.
    const double bounded = std::fmax(-tenThousandYears, std::fmin(seconds, tenThousandYears));
    return DateTime(moment_ + chrono::duration_cast<Ticks>(chrono::duration<double>(bounded)));
}

double DateTime::secondsSince(const DateTime& earlier) const {
    return chrono::duration<double>(moment_ - earlier.moment_).count();
}

void readField(const Json& from, DateTime& to, Reader& reader) {
    std::string text;
    readField(from, text, reader);
    const auto date = DateTime::parse(text);
    if (!date) reader.fail("a date such as 2024-05-01T08:30:00Z is wanted, not " + from.dump());
    to = *date;
}

void writeField(const DateTime& from, Json& to) { to = from.shortText(); }

}  // namespace engine
