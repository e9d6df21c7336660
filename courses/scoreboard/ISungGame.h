#pragma once

#include <array>
#include <optional>

namespace Kelvaro {

/// A game in which a song may be sung for points, as a score board asks about it.
class ISungGame {
public:
    struct Singing {
        int score = 0;
        std::array<float, 3> starLimits{};  // the share of the full score that each star takes
    };

    virtual ~ISungGame() = default;
    /// None where this level isn't sung.
    virtual std::optional<Singing> singing() const = 0;
};

}  // namespace Kelvaro
