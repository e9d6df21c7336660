#pragma once

#include <map>
#include <string>

#include "engine/core/DateTime.h"

namespace engine {

/// Slows down who tries one password after the other. Some attempts are free; after each further one the
/// next has to wait twice as long, from half a minute up to a quarter of an hour.
///
/// Three counts are kept: of a subject from one place, of a subject from anywhere, and of a place at any
/// subject. The first is the strict one, so a stranger's few guesses don't lock the owner out.
class Guesses {
public:
    /// Throws a `CloudError` where this attempt comes too soon.
    void count(const std::string& subject, const std::string& origin, DateTime now);
    /// The last attempt was right.
    void forgive(const std::string& subject, const std::string& origin);

private:
    struct Tally {
        int attempts = 0;
        DateTime last;
    };
    using Key = std::pair<std::string, std::string>;  // subject and origin, either of which may be `any`

    std::map<Key, Tally> tallies_;
    DateTime lastSweep_;
};

}  // namespace engine
