#pragma once

#include "engine/cloud/CloudSettings.h"
#include "service/LocalProject.h"

namespace Kelvaro::Backend {

/// Puts behind the door the server that the app was started with or that the settings name, or else the
/// service on this device. Throws for an address that isn't safe to use.
void connectCloud(const engine::CloudSettings& settings, LocalProject project);

}  // namespace Kelvaro::Backend
