#pragma once

#include <map>
#include <mutex>
#include <string>

#include "engine/core/DateTime.h"

namespace Kelvaro::Backend {

/// Slows down who tries one password after the other. Some attempts are free; after each further one the
/// next has to wait twice as long, from half a minute up to a quarter of an hour.
///
/// Attempts count against their subject from one device, the subject from anywhere, and the device at any
/// subject. A device that was right before answers only for its own slips, so no stranger and no pupil locks
/// an owner out. Nor does anybody elsewhere keep a child from the first sign-in: a secret that was made up by
/// chance can't be guessed from many places either, so it has no limit for them all.
///
/// They also count against their network address, from which that drains again by one a minute. A whole
/// school may share one, so when it has had too many, who has signed in from there goes on, and after a slip
/// waits a minute. New ones wait a minute too, and then share what drains.
class Guesses {
public:
    enum class Secret { Chosen, MadeUp };
    struct Attempt {
        std::string subject;  // whose password it is
        std::string origin;   // the network address
        std::string device;
        bool wasRightBefore = false;
        Secret secret = Secret::Chosen;
    };

    /// Throws a `CloudError` where this attempt comes too soon.
    void count(const Attempt& attempt, engine::DateTime now);
    /// It was right.
    void forgive(const Attempt& attempt, engine::DateTime now);
    /// The subject has a new password.
    void forget(const std::string& subject);

private:
    struct Tally {
        int attempts = 0;
        engine::DateTime last;
    };
    struct Place {
        double attempts = 0;
        engine::DateTime last;
        std::map<std::string, engine::DateTime> known, waiting;  // subjects, and since when

        void drain(engine::DateTime now);
    };
    using Key = std::pair<std::string, std::string>;  // subject and place, either of which may be `any`
    struct Limit {
        Key key;
        int free;
        double longestWait;  // seconds
    };

    static Key slipsOf(const Attempt& attempt);
    static std::vector<Limit> limitsOf(const Attempt& attempt);
    bool isHeldUp(Place& place, const Attempt& attempt, engine::DateTime now) const;
    void sweep(engine::DateTime now);

    std::mutex mutex_;
    std::map<Key, Tally> tallies_;
    std::map<std::string, Place> places_;  // by network address
    engine::DateTime lastSweep_;
};

}  // namespace Kelvaro::Backend
