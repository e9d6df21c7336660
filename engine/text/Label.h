#pragma once

#include "engine/text/TextElement.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A text on a canvas, within its box:
///
///     { "name": "Title", "Box": { "size": [600, 90] },
///       "Label": { "text": "Play", "fontSize": 64, "isBold": true, "color": "#3A2A68" } }
class Label : public Graphic, public TextElement {
public:
    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override { draw(painter); }
    Vec2 preferredSize(float width = 0) const override { return TextElement::preferredSize(width); }

    template <class Self, class Visit>
    static void eachField(Self& self, Visit&& visit) {
        Graphic::eachField(self, visit);
        TextElement::eachField(self, visit);
    }
    OPERATIONS(setText)

protected:
    Rect textArea() const override { return area(); }
};

}  // namespace engine
