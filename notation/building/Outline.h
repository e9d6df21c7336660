#pragma once

#include <string_view>
#include <vector>

#include "engine/graphics/shapes/Mesh.h"
#include "notation/Types.h"

namespace Kelvaro::Notation {

/// A closed line; its last point leads back to its first.
using Contour = std::vector<Vec2>;

/// The contours of an SVG path, in its own units, with curves broken into straight pieces that nobody
/// sees. Throws a `NotationError` for what it can't read; arcs are among that.
std::vector<Contour> contoursOf(std::string_view pathData);

/// The same with its line that much further out, as if drawn with a pen of twice that width.
Contour grown(Contour contour, float by);

/// Fills them. One that lies within another and runs against it is a hole.
engine::Mesh triangulate(std::vector<Contour> contours);

}  // namespace Kelvaro::Notation
