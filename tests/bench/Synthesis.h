#pragma once

/// What a second of a song costs.
void measureSynthesis();
