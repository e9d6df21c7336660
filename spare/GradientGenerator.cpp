#include "engine/graphics/SpriteRenderer.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// Fills the sprite or image of its object with colours that run into each other.
class GradientGenerator : public engine::Component {
public:
    engine::Gradient gradient;

    void onStart() override {
        const auto picture = engine::Picture::fromGradient(gradient);
        if (auto* sprite = get<engine::SpriteRenderer>()) sprite->picture = picture;
        if (auto* image = get<engine::Image>()) image->picture = picture;
    }

    FIELDS(gradient)
};
REGISTER(GradientGenerator);

}  // namespace Kelvaro
