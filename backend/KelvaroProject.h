#pragma once

#include "engine/cloud/local/LocalProject.h"

namespace Kelvaro::Backend {

/// Below the assets: the `CloudSettings` of the app and of the server.
constexpr const char* settingsFile = "Settings/KelvaroCloud.json";

/// The app's side of the service: its rights of access and its functions. All of it runs off the
/// main thread, and trusts nothing that a caller sends.
engine::LocalProject kelvaroProject();

}  // namespace Kelvaro::Backend
