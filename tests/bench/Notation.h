#pragma once

/// Engraving, building and scrolling a page of 32 bars.
void measureNotation();
