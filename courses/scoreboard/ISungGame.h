#pragma once

#include <optional>

#include "playerdata/records/JLevelProgress.h"

namespace Kelvaro {

/// A game in which a song may be sung for points, as a score board asks about it.
class ISungGame {
public:
    virtual ~ISungGame() = default;
    /// The stars that the song has won so far; none where this level isn't sung.
    virtual std::optional<JLevelProgress> singing() const = 0;
};

}  // namespace Kelvaro
