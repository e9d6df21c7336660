#include "accounts/windows/Monogram.h"

#include <algorithm>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"

namespace Kelvaro {

REGISTER(Monogram);

namespace {

/// The colour of a group is drawn at random, and may be all but black or white. This one can be told from
/// others.
engine::Color clearToneOf(engine::Color color) {
    const float brightest = std::max({color.r, color.g, color.b, 0.001f});
    const float change = std::clamp(brightest, 0.55f, 0.92f) / brightest;
    return {color.r * change, color.g * change, color.b * change};
}

}  // namespace

void Monogram::show(const std::string& initials, std::optional<engine::Color> color) {
    constexpr engine::Color violet{0.478f, 0.353f, 0.847f}, ink{0.227f, 0.165f, 0.408f};
    const engine::Color ground = clearToneOf(color.value_or(violet));
    const bool isLight = 0.299f * ground.r + 0.587f * ground.g + 0.114f * ground.b > 0.62f;
    get<engine::RoundedBox>()->color = ground;
    auto& letters = *object().getBelow<engine::Label>(/*inactiveToo=*/true);
    letters.text = initials;
    letters.color = isLight ? ink : engine::Color::white();
}

}  // namespace Kelvaro
