#pragma once

#include <cstdint>

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace Kelvaro::Notation {

using engine::Bounds;
using engine::Color;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

/// A place in a song, in MIDI ticks from its start.
using Ticks = std::int64_t;

class INotationView;

}  // namespace Kelvaro::Notation
