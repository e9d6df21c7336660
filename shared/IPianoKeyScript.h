#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace Kelvaro::SharedInterfaces {

/// One key of the piano on the screen.
class IPianoKeyScript {
public:
    virtual ~IPianoKeyScript() = default;

    /// Each id lights the key on its own account.
    virtual void SetHighlight(bool isOn, int highlightId) = 0;
    /// A point of the key's top edge, in the world.
    virtual engine::Vec3 getPianoKeyTopCenterInWorld(float t) = 0;
    virtual engine::Vec3 getTopCenterInWorld() = 0;
    /// The key's colour for a press of that length against the wanted one.
    virtual engine::Color ColorByPressDuration(float duration, float wantedDuration) = 0;
    /// How long the key has been held, in milliseconds.
    virtual float pressDurationMs() const = 0;
    /// How long the present note should be held.
    virtual float correctNoteDuration() const = 0;
    virtual void setCorrectNoteDuration(float duration) = 0;
    /// False where the key has no image.
    virtual bool TryGetComponentUIImage(engine::Ref<engine::Image>& image) = 0;
    /// For those who hold the key as a `Ref`, which reads as none once it is gone.
    virtual bool IsAlive() const {
        const auto* component = dynamic_cast<const engine::Component*>(this);
        return component && !component->isDoomed();
    }
};

}  // namespace Kelvaro::SharedInterfaces
