#pragma once

#include "engine/graphics/Drawable.h"
#include "engine/text/TextElement.h"

namespace engine {

/// A text in the world. Its lengths are in world units.
class WorldLabel : public Drawable, public TextElement {
public:
    /// In which lines wrap. Without width they stay as they are and stand against the pivot.
    Vec2 room{0};
    Vec2 pivot{0.5f};

    WorldLabel();
    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override { draw(painter); }
    Bounds localBounds() const override;

    template <class Self, class Visit>
    static void eachField(Self& self, Visit&& visit) {
        Drawable::eachField(self, visit);
        TextElement::eachField(self, visit);
        visit("room", self.room);
        visit("pivot", self.pivot);
    }
    OPERATIONS(setText)

protected:
    Rect textArea() const override { return {-pivot * room, room}; }
};

}  // namespace engine
