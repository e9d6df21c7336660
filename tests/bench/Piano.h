#pragma once

#include <span>

/// The most that a step from one place to the next differs from the step before.
float jerkOf(std::span<const float> places);

/// The piano game, while a child plays a song in it.
void measurePiano();
