#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The sign that the music rests.
class ToggleAnimation : public engine::Component {
public:
    float animationDuration = 0.25f;  // seconds

    /// Grows if the player in use has muted the music, and else shrinks away.
    void ToggleOnOff();

    FIELDS(animationDuration)
    OPERATIONS(ToggleOnOff)
};

}  // namespace Kelvaro
