#pragma once

#include <fstream>

#include "engine/cloud/CloudSettings.h"
#include "engine/files/Records.h"
#include "tests/TemporaryFolder.h"

/// The arguments of a `ServerProcess` with these settings, which lie in the folder.
inline std::vector<std::string> serverWith(const engine::CloudSettings& settings,
                                           const TemporaryFolder& folder) {
    std::ofstream(folder.path / "settings.json") << engine::toJson(settings);
    return {"--settings", folder.path / "settings.json"};
}
