#include "service/Guesses.h"

#include <algorithm>
#include <cmath>

#include "engine/cloud/CloudError.h"
#include "engine/core/Secure.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

constexpr const char* any = "*";

double secondsToWait(int attempts, int free, double longest) {
    constexpr double first = 30;
    return attempts < free ? 0 : std::min(longest, first * std::exp2(attempts - free));
}

}  // namespace

std::vector<Guesses::Limit> Guesses::limitsOf(const Attempt& attempt) {
    constexpr double quarterHour = 15 * 60;
    const std::string about = sha256(attempt.subject), device = sha256(attempt.device);
    if (attempt.wasRightBefore) return {{{about, device}, 5, quarterHour}};
    return {{{about, attempt.origin + device}, 5, quarterHour},
            {{about, any}, 25, quarterHour},
            {{any, attempt.origin + device}, 30, quarterHour},
            // A whole school may share one address, and one of its pupils mustn't keep the others out.
            {{any, attempt.origin}, 200, 60}};
}

void Guesses::sweep(DateTime now) {
    constexpr double hour = 60 * 60;
    if (std::abs(now.secondsSince(lastSweep_)) < 60) return;  // the clock may have been set back
    lastSweep_ = now;
    // Nor must the slips of a whole school add up over the day.
    std::erase_if(tallies_, [&](auto& entry) {
        return now.secondsSince(entry.second.last) > (entry.first.first == any ? hour / 3 : 24 * hour);
    });
}

void Guesses::count(const Attempt& attempt, DateTime now) {
    const std::lock_guard lock(mutex_);
    sweep(now);
    const auto limits = limitsOf(attempt);
    for (auto& [key, free, longestWait] : limits) {
        const auto tally = tallies_.find(key);
        if (tally == tallies_.end()) continue;
        const double wait = secondsToWait(tally->second.attempts, free, longestWait);
        if (const double waited = now.secondsSince(tally->second.last); waited >= 0 && waited < wait)
            throw CloudError(CloudError::Code::TooManyAttempts, "there have been too many attempts");
    }
    for (auto& limit : limits) tallies_[limit.key] = {tallies_[limit.key].attempts + 1, now};
}

void Guesses::forgive(const Attempt& attempt) {
    const std::lock_guard lock(mutex_);
    const auto limits = limitsOf(attempt);
    tallies_.erase(limits[0].key);
    for (auto& limit : limits)
        if (const auto tally = tallies_.find(limit.key);
            tally != tallies_.end() && --tally->second.attempts <= 0)
            tallies_.erase(tally);
}

void Guesses::forget(const std::string& subject) {
    const std::lock_guard lock(mutex_);
    std::erase_if(tallies_, [about = sha256(subject)](auto& entry) { return entry.first.first == about; });
}

}  // namespace Kelvaro::Backend
