#pragma once

#include <optional>
#include <string>
#include <vector>

#include "creation/composer/records/KelvaroUserPerformScene.h"

// Scenes that others have sent.
namespace Kelvaro {

/// In range. None, and a line in the log, for what is no scene.
std::optional<KelvaroUserPerformScene> TryDeserializePerformScene(const std::string& json);

namespace Gallery {

struct Page {
    bool success = false;  // there is such a page
    bool isModerator = false;
    std::vector<KelvaroUserPerformScene> beats;  // in range

    /// None for what is no such reply. Of a tune that can't be read there is an empty stage, so that a
    /// moderator can reject it and gets at those behind it. Items that are no tunes are left out.
    static std::optional<Page> read(const engine::Json& reply);
};

}  // namespace Gallery

}  // namespace Kelvaro
