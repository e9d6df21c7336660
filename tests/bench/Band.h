#pragma once

/// The jam with four musicians, and the way from a finger on a key to its sound meanwhile.
void measureBand();
