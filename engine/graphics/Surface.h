#pragma once

#include <optional>

#include "engine/graphics/Drawable.h"
#include "engine/graphics/Material.h"

namespace engine {

/// Something to be seen in the world that wears a material: a sprite, a mesh, a line.
class Surface : public Drawable {
public:
    std::shared_ptr<Material> material;  // none: the ordinary one
    /// In place of the material's colour, for this object alone.
    std::optional<Color> baseColor;
    /// Light of its own, added to the rest. Parts above 1 make it stronger.
    Color emission{0, 0, 0, 1};

    PictureLook look() const;

    MORE_FIELDS(Drawable, material, baseColor, emission)

protected:
    /// Draws it with its look, and once more for the light.
    template <class Draw>
    void drawWithLight(Draw&& draw) const {
        PictureLook look = this->look();
        draw(look);
        if (emission.r + emission.g + emission.b <= 0) return;
        look.color = {emission.r, emission.g, emission.b, look.color.a * emission.a};
        look.blend = Blend::Additive;
        draw(look);
    }
};

}  // namespace engine
