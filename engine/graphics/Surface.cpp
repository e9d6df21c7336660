/*
 * Works out a surface's look; `baseColor`, tinted by `color`, replaces the material's colour.
 */
#include "engine/graphics/Surface.h"

namespace engine {

PictureLook Surface::look() const {
    PictureLook look = material ? material->look(color) : PictureLook{.color = color};
    if (baseColor) look.color = *baseColor * color;
    return look;
}

}  // namespace engine
