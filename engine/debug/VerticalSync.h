#pragma once

namespace engine {

/// Whether a picture waits for the screen; never without a window. A new frame rate turns it on again.
bool hasVerticalSync();
void setVerticalSync(bool isOn);

}  // namespace engine
