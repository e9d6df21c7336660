#pragma once

#include "engine/cloud/local/LocalCloud.h"

namespace Kelvaro::Backend {

/// The app's side of the local service: its rights of access and its functions. All of it runs off the
/// main thread, and trusts nothing that a caller sends.
engine::LocalProject kelvaroProject();

}  // namespace Kelvaro::Backend
