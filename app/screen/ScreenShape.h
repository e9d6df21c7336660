#pragma once

namespace Kelvaro {

/// Width by height of what the main camera shows.
float cameraAspect();

}  // namespace Kelvaro
