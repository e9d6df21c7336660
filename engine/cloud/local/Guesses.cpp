/*
 * Keeps three tallies for each pair of subject and origin, and throws where the wait after the
 * last counted attempt isn't over. count() comes before the password is checked, and forgive()
 * after a right one, to take that attempt back.
 */
#include "engine/cloud/local/Guesses.h"

#include <algorithm>
#include <cmath>

#include "engine/cloud/CloudError.h"
#include "engine/core/Secure.h"

namespace engine {

namespace {

constexpr const char* any = "*";

double secondsToWait(int attempts, int free) {
    constexpr double first = 30, longest = 15 * 60;
    // With 5 free, up to 4 earlier attempts cost no wait; 5 cost 30 seconds, 6 cost 60, and 10
    // would cost 960 but are held at 900.
    return attempts < free ? 0 : std::min(longest, first * std::exp2(attempts - free));
}

}  // namespace

void Guesses::count(const std::string& subject, const std::string& origin, DateTime now) {
    constexpr double hour = 60 * 60;
    if (now.secondsSince(lastSweep_) > 60) {
        lastSweep_ = now;
        // A whole school may share one address, whose slips must not add up over the day.
        std::erase_if(tallies_, [&](auto& entry) {
            // Even the shorter age, 20 minutes, is above the longest wait of 15, so a sweep never
            // cuts a wait short.
            return now.secondsSince(entry.second.last) > (entry.first.first == any ? hour / 3 : 24 * hour);
        });
    }
    // The hash also keeps a subject that is literally "*" from being taken for `any`.
    const std::string about = sha256(subject);
    const std::pair<Key, int> limits[] = {{{about, origin}, 5}, {{about, any}, 25}, {{any, origin}, 200}};
    // All three are checked before one is raised, so a refused attempt isn't counted and doesn't
    // prolong the wait.
    for (auto& [key, free] : limits) {
        const auto tally = tallies_.find(key);
        if (tally == tallies_.end()) continue;
        const double wait = secondsToWait(tally->second.attempts, free);
        if (wait > 0 && now.secondsSince(tally->second.last) < wait)
            throw CloudError(CloudError::Code::TooManyAttempts, "there have been too many attempts");
    }
    for (auto& [key, free] : limits) tallies_[key] = {tallies_[key].attempts + 1, now};
}

void Guesses::forgive(const std::string& subject, const std::string& origin) {
    const std::string about = sha256(subject);
    tallies_.erase({about, origin});
    // These two are shared with other attempts, so they lose only the one that was right: 12
    // becomes 11. The strict tally above goes altogether.
    for (const Key& key : {Key{about, any}, Key{any, origin}})
        if (const auto tally = tallies_.find(key); tally != tallies_.end() && --tally->second.attempts <= 0)
            tallies_.erase(tally);
}

}  // namespace engine
