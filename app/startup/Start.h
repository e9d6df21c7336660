#pragma once

namespace Kelvaro {

/// Makes what lives as long as the app runs. Throws where the packaged files don't allow a start.
void prepare();

/// The same, and opens the first scene.
void start();

}  // namespace Kelvaro
