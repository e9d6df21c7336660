#pragma once

#include "creation/composer/records/KelvaroUserPerformScene.h"

namespace Kelvaro {

/// A stage before and after something was taken away, as devices tell each other of them.
struct Erasure {
    KelvaroUserPerformScene before, after;
    bool isLater = false;  // gave way to what it had taken the place of

    /// Notes or drums have gone, too.
    bool hasNotes() const;
    /// In range, and with no note that would ring for ever.
    void mend();
    bool operator==(const Erasure&) const = default;

    FIELDS(before, after, isLater)
};

/// What can be had back, the latest last.
struct Erasures {
    std::vector<Erasure> steps;

    bool operator==(const Erasures&) const = default;

    FIELDS(steps)
};

}  // namespace Kelvaro
