#pragma once

#include "engine/graphics/Drawable.h"
#include "engine/graphics/shapes/BoxLook.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

/// A stretch of one pitch that scrolls with a karaoke notation. Its place follows from ticks and pitch
/// whenever it is drawn, so it keeps up with any change of the view.
class KaraokeBar : public engine::Drawable {
public:
    Ref<NotationController> notationController;

    Bounds localBounds() const override;
    /// It has scrolled out of the view.
    bool hasPassed() const;

protected:
    /// In the world.
    virtual engine::Rect area() const = 0;
    /// One staff space high, around that many semitones above the song's centre.
    engine::Rect areaOf(long ticksOn, long ticksOff, int lineBase) const;
    /// With round ends; nothing while it is out of the view.
    void drawBar(engine::Painter& painter, const Color& paint, engine::BoxLook look = {}) const;
};

}  // namespace Kelvaro::Notation
