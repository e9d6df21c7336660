#include "app/ui/Gradient.h"
#include "engine/graphics/SpriteRenderer.h"

namespace Kelvaro {

/// Fills the sprite of its object with a gradient.
class GradientGenerator : public engine::Component {
public:
    engine::Ref<Gradient> gradient;

    void onStart() override {
        constexpr int size = 256;  // pixels; it is stretched to the sprite's size
        engine::Bitmap bitmap(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const engine::Vec2 point(float(x) / (size - 1), 1 - float(y) / (size - 1));
                const std::uint32_t color = engine::packed(gradient->at(point));
                std::memcpy(bitmap.at(x, y), &color, sizeof color);
            }
        if (auto* sprite = get<engine::SpriteRenderer>())
            sprite->picture = engine::Picture::fromBitmap(std::move(bitmap), gradient->name());
    }

    FIELDS(gradient)
};
REGISTER(GradientGenerator);

}  // namespace Kelvaro
