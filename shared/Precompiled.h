#pragma once

// The engine as the app uses it, read once for all of the app's folders.

#include "engine/Engine.h"
#include "engine/Precompiled.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
