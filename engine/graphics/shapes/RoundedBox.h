#pragma once

#include "engine/graphics/shapes/BoxLook.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// A panel, button or card on a canvas that needs no picture, crisp at any size:
///
///     { "name": "Card", "Box": { "size": [400, 300] },
///       "RoundedBox": { "color": "#FFFFFF", "lowerColor": "#EAF4FF", "cornerRadius": 32,
///                       "borderWidth": 4, "borderColor": "#B8D8F8", "shadowColor": "#1A336640" } }
class RoundedBox : public Graphic, public BoxLook {
public:
    void draw(Painter& painter) override;

    template <class Self, class Visit>
    static void eachField(Self& self, Visit&& visit) {
        Graphic::eachField(self, visit);
        BoxLook::eachField(self, visit);
    }
};

}  // namespace engine
