/*
 * Draws a picture into the box of its object. The visible colour is worked out once, then an
 * enabled Shadow is drawn and the image over it. Both go through drawAt, so they share the area,
 * the type and the material.
 */
#include "engine/ui/Image.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/ImageMaterial.h"

namespace engine {

REGISTER(Image);
REGISTER(ImageMaterial);
REGISTER(Shadow);

void Image::takePictureSize() {
    if (shownPicture()) box().setSize(shownPicture()->size());
}

Vec2 Image::preferredSize(float) const { return shownPicture() ? shownPicture()->size() : Vec2(0); }

Rect Image::shownArea() const {
    const Rect whole = area();
    const auto& shown = shownPicture();
    if (!shown || !keepsShape || type == Type::Sliced || type == Type::Tiled) return whole;
    // The smaller ratio decides: a 200 by 100 picture in a 100 by 100 box has ratios 0.5 and 1,
    // and is shown centred at 100 by 50.
    const Vec2 fit = whole.size / shown->size();
    const Vec2 size = shown->size() * std::min(fit.x, fit.y);
    return {whole.center() - size * 0.5f, size};
}

void Image::draw(Painter& painter) {
    const Color seen = shownColor();
    if (const auto* shadow = get<Shadow>(); shadow && shadow->isEnabled()) {
        // The offset applies within the object's own space, so it turns and scales with the
        // object.
        const Mat4 place = glm::translate(transform().matrix(), Vec3(shadow->offset, 0));
        // Multiplied so that the shadow fades with its image: 0.3 under an image at 0.5 gives
        // 0.15.
        drawAt(painter, place, shadow->color.withAlpha(shadow->color.a * seen.a));
    }
    drawAt(painter, transform().matrix(), seen);
}

void Image::drawAt(Painter& painter, const Mat4& place, const Color& seen) const {
    const auto& shown = shownPicture();
    const Rect where = shownArea();
    const auto* worn = get<ImageMaterial>();
    // An ImageMaterial whose material is not set counts as none, and the colour alone makes the
    // look.
    const PictureLook look = worn && worn->material ? worn->material->look(seen) : PictureLook{.color = seen};
    switch (type) {
        case Type::Simple:
            return painter.picture(shown, place, where, look);
        case Type::Sliced:
            return painter.sliced(shown, place, where, pictureScale, look);
        case Type::Tiled:
            return painter.tiled(shown, place, where, shown ? shown->size() * pictureScale : where.size,
                                 look);
        case Type::Filled:
            return painter.filled(shown, place, where, fillFrom, fillAmount, look, fillStart);
    }
}

}  // namespace engine
