#pragma once

#include <optional>
#include <string>

#include "creation/composer/records/ReceivedScenes.h"
#include "engine/cloud/CloudBackend.h"
#include "engine/tasks/Task.h"

// The calls of the gallery's functions. None throws: a failure is logged, and is the result.
namespace Kelvaro::Gallery {

enum class fibBeatsStatus { pending, published, rejected };

constexpr int pageSize = 10;

engine::Task<bool> FIBUploadBeat(KelvaroUserPerformScene scene);
/// Whoever isn't a moderator gets the published ones.
engine::Task<std::optional<Page>> FIBGetListOfBeats(int page, fibBeatsStatus status);
engine::Task<bool> FIBUpdateStatusOfBeat(fibBeatsStatus status, std::string id);
engine::Task<bool> FIBCheerForScene(std::string id);

/// The same functions by a plain POST to the server, as nobody. Null where that fails.
engine::Task<engine::Json> CustomGameWebRequestAsync(std::string funcName, engine::Json data);
engine::Task<std::optional<Page>> getAllBeatsByStatusWebRequestAsync(engine::Json dataToSend);

}  // namespace Kelvaro::Gallery
