#pragma once

#include <map>
#include <mutex>
#include <string>

#include "engine/core/DateTime.h"

namespace Kelvaro::Backend {

/// Slows down who tries one password after the other. Some attempts are free; after each further one the
/// next has to wait twice as long, from half a minute up to a quarter of an hour.
///
/// Attempts count against their subject from one device, the subject from anywhere, the device at any
/// subject, and the place at any subject. A device that was right before answers only for its own slips, so
/// no stranger and no pupil locks an owner out.
class Guesses {
public:
    struct Attempt {
        std::string subject;  // whose password it is
        std::string origin;   // the network address
        std::string device;
        bool wasRightBefore = false;
    };

    /// Throws a `CloudError` where this attempt comes too soon.
    void count(const Attempt& attempt, engine::DateTime now);
    /// It was right.
    void forgive(const Attempt& attempt);
    /// The subject has a new password.
    void forget(const std::string& subject);

private:
    struct Tally {
        int attempts = 0;
        engine::DateTime last;
    };
    using Key = std::pair<std::string, std::string>;  // subject and place, either of which may be `any`
    struct Limit {
        Key key;
        int free;
        double longestWait;  // seconds
    };

    static std::vector<Limit> limitsOf(const Attempt& attempt);
    void sweep(engine::DateTime now);

    std::mutex mutex_;
    std::map<Key, Tally> tallies_;
    engine::DateTime lastSweep_;
};

}  // namespace Kelvaro::Backend
