/*
 * Limits how often secrets can be guessed. `count` books an attempt or throws, `forgive` takes a
 * booking back after a right one, and `forget` clears a subject. Two kinds of books are kept under
 * one mutex: tallies for a pair of keys, which make waits grow, and places for an origin, which
 * slow down newcomers once that origin is too busy. `sweep` runs at the start of each `count` and
 * drops what has lapsed or grown too large.
 */
#include "service/Guesses.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/cloud/CloudError.h"
#include "engine/core/Secure.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

constexpr const char* any = "*";
constexpr int unlimited = std::numeric_limits<int>::max();
constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

double secondsToWait(int attempts, int free, double longest) {
    constexpr double first = 30;
    // With 5 free attempts the fifth brings 30 seconds, the sixth 60, the ninth 480; the tenth
    // would bring 960 and is held at the 900 of a quarter of an hour.
    return attempts < free ? 0 : std::min(longest, first * std::exp2(attempts - free));
}

/// The clock may have been set back.
bool isOver(double seconds, DateTime since, DateTime now) {
    // A clock set back by two hours counts as two hours gone, so nobody has to wait until it has
    // caught up.
    return std::abs(now.secondsSince(since)) >= seconds;
}

}  // namespace

/// Those of everybody who tries the subject, wherever that counts for others.
Guesses::Key Guesses::slipsOf(const Attempt& attempt) {
    return {sha256(attempt.subject), attempt.secret == Secret::MadeUp ? attempt.origin : any};
}

std::vector<Guesses::Limit> Guesses::limitsOf(const Attempt& attempt) {
    const std::string about = sha256(attempt.subject), device = sha256(attempt.device);
    if (attempt.wasRightBefore) return {{{about, device}, 5, hour / 4}};
    // The limit for subject and device has to come first: `forgive` clears it by its index. For a
    // made-up secret the second never makes anybody wait, but it is counted, since `isHeldUp`
    // looks at its time.
    return {{{about, attempt.origin + device}, 5, hour / 4},
            {slipsOf(attempt), attempt.secret == Secret::MadeUp ? unlimited : 25, hour / 4},
            {{any, attempt.origin + device}, 30, hour / 4}};
}

void Guesses::Place::drain(DateTime now) {
    // One attempt drains away each minute: 150 become 120 after half an hour.
    attempts = std::max(0., attempts - std::abs(now.secondsSince(std::exchange(last, now))) / minute);
}

void Guesses::sweep(DateTime now) {
    constexpr std::size_t mostTallies = 200'000, mostPlaces = 100'000;
    if (tallies_.size() > mostTallies) tallies_.clear();  // strangers at many addresses have made them up
    if (places_.size() > mostPlaces) places_.clear();
    if (!isOver(minute, lastSweep_, now)) return;
    lastSweep_ = now;
    // Nor must the slips of a whole school add up over the day.
    std::erase_if(tallies_, [&](auto& entry) {
        return isOver(entry.first.first == any ? hour / 3 : day, entry.second.last, now);
    });
    for (auto& [origin, place] : places_) {
        place.drain(now);
        std::erase_if(place.known, [&](auto& subject) { return isOver(90 * day, subject.second, now); });
        std::erase_if(place.waiting, [&](auto& subject) { return isOver(3 * minute, subject.second, now); });
    }
    std::erase_if(places_, [](auto& entry) {
        const Place& place = entry.second;
        return place.attempts == 0 && place.known.empty() && place.waiting.empty();
    });
}

bool Guesses::isHeldUp(Place& place, const Attempt& attempt, DateTime now) const {
    constexpr double most = 150, mostWithPatience = 200;
    constexpr std::size_t mostWaiting = 1'000;
    if (place.attempts < most) return false;
    const std::string about = sha256(attempt.subject);
    if (place.known.contains(about)) {
        const auto slips = tallies_.find(slipsOf(attempt));
        return slips != tallies_.end() && !isOver(minute, slips->second.last, now);
    }
    if (place.waiting.size() >= mostWaiting && !place.waiting.contains(about)) return true;
    // emplace keeps the time of the first try, so a newcomer gets in on coming back after a
    // minute, unless the place has reached 200 attempts. After three minutes `sweep` drops the
    // entry and the wait starts anew.
    const DateTime since = place.waiting.emplace(about, now).first->second;
    return place.attempts >= mostWithPatience || !isOver(minute, since, now);
}

void Guesses::count(const Attempt& attempt, DateTime now) {
    const std::lock_guard lock(mutex_);
    sweep(now);
    const CloudError tooMany(CloudError::Code::TooManyAttempts, "there have been too many attempts");
    const auto limits = limitsOf(attempt);
    // The limits are checked before anything is booked, so a refused attempt doesn't lengthen its
    // own wait.
    for (auto& [key, free, longestWait] : limits) {
        const auto tally = tallies_.find(key);
        if (tally == tallies_.end()) continue;
        const double wait = secondsToWait(tally->second.attempts, free, longestWait);
        if (!isOver(wait, tally->second.last, now)) throw tooMany;
    }
    if (!attempt.wasRightBefore) {
        Place& place = places_[attempt.origin];
        place.drain(now);
        if (isHeldUp(place, attempt, now)) throw tooMany;
        place.waiting.erase(sha256(attempt.subject));
        ++place.attempts;
    }
    for (auto& limit : limits) tallies_[limit.key] = {tallies_[limit.key].attempts + 1, now};
}

void Guesses::forgive(const Attempt& attempt, DateTime now) {
    const std::lock_guard lock(mutex_);
    const auto limits = limitsOf(attempt);
    // This tally goes entirely; the others lose only the one attempt that `count` added.
    tallies_.erase(limits[0].key);
    for (auto& limit : limits)
        if (const auto tally = tallies_.find(limit.key);
            tally != tallies_.end() && --tally->second.attempts <= 0)
            tallies_.erase(tally);
    Place& place = places_[attempt.origin];
    place.known[sha256(attempt.subject)] = now;
    if (!attempt.wasRightBefore) place.attempts = std::max(0., place.attempts - 1);
}

void Guesses::forget(const std::string& subject) {
    const std::lock_guard lock(mutex_);
    std::erase_if(tallies_, [about = sha256(subject)](auto& entry) { return entry.first.first == about; });
}

}  // namespace Kelvaro::Backend
