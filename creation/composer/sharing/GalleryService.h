#pragma once

#include <optional>
#include <string>
#include <vector>

#include "creation/composer/records/KelvaroUserPerformScene.h"
#include "engine/cloud/CloudBackend.h"
#include "engine/tasks/Task.h"

// The calls of the gallery's functions. None throws: a failure is logged, and is the result.
namespace Kelvaro::Gallery {

enum class fibBeatsStatus { pending, published, rejected };

constexpr int pageSize = 10;

struct Page {
    bool success = false;  // there is such a page
    bool isModerator = false;
    std::vector<KelvaroUserPerformScene> beats;  // in range

    /// None for what is no such reply. Items that are no scenes are left out.
    static std::optional<Page> read(const engine::Json& reply);
};

engine::Task<bool> FIBUploadBeat(KelvaroUserPerformScene scene);
/// Whoever isn't a moderator gets the published ones.
engine::Task<std::optional<Page>> FIBGetListOfBeats(int page, fibBeatsStatus status);
engine::Task<bool> FIBUpdateStatusOfBeat(fibBeatsStatus status, std::string id);
engine::Task<bool> FIBCheerForScene(std::string id);

/// The same functions by a plain POST to the server, as nobody. Null where that fails.
engine::Task<engine::Json> CustomGameWebRequestAsync(std::string funcName, engine::Json data);
engine::Task<std::optional<Page>> getAllBeatsByStatusWebRequestAsync(engine::Json dataToSend);

}  // namespace Kelvaro::Gallery
