#include "accounts/windows/Monogram.h"

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"

namespace Kelvaro {

REGISTER(Monogram);

void Monogram::show(const std::string& initials, std::optional<engine::Color> color) {
    constexpr engine::Color violet{0.478f, 0.353f, 0.847f}, ink{0.227f, 0.165f, 0.408f};
    const engine::Color ground = color.value_or(violet);
    const bool isLight = 0.299f * ground.r + 0.587f * ground.g + 0.114f * ground.b > 0.62f;
    get<engine::RoundedBox>()->color = ground;
    auto& letters = *object().getBelow<engine::Label>(/*inactiveToo=*/true);
    letters.text = initials;
    letters.color = isLight ? ink : engine::Color::white();
}

}  // namespace Kelvaro
