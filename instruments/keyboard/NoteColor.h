#pragma once

#include "engine/core/Geometry.h"

namespace Kelvaro {

/// From 0 for C to 11.
constexpr int pitchClassOf(int note) { return (note % 12 + 12) % 12; }

/// That a note has in all toys.
engine::Color colourOfNote(int note);

}  // namespace Kelvaro
