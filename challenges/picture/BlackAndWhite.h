#pragma once

#include "engine/scene/SceneObject.h"

namespace Kelvaro {

// Each works on all that shows a picture on and below `root`, hidden or not. None does nothing.

/// What is drawn from a scene's sheet, the folder "Scene…_spritesheet_4k", is shown in grey tones, which a
/// tint then colours. All else keeps its colours or gets them back. No picture is made: only materials
/// change.
void convertToBlackAndWhite(engine::SceneObject* root);
/// Also takes away the pale twin that stands in for a background.
void restoreColors(engine::SceneObject* root);
/// Of the children's children alone.
void clearTints(engine::SceneObject* root);

}  // namespace Kelvaro
