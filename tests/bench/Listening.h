#pragma once

/// What a second of listening costs, and how the pitch tracker does beside aubio.
void measureListening();
