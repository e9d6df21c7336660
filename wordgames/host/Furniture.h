#pragma once

#include "engine/scene/SceneObject.h"

namespace Kelvaro {

// What all word games do with their tiles and rows.

/// Grows from nothing, after `delay` seconds.
void popUp(engine::SceneObject& object, float delay = 0);
/// Makes a row smaller as a whole when what it holds is wider than its box.
void shrinkToFit(engine::SceneObject& row);

}  // namespace Kelvaro
