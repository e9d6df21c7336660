#pragma once

namespace Kelvaro {

/// Makes what lives as long as the app runs and opens its first scene. Throws where the packaged
/// files don't allow a start.
void start();

}  // namespace Kelvaro
