#pragma once

#include "engine/graphics/SpriteRenderer.h"
#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Hops from note to note. It is seen while it is both wanted (active) and its view is shown (visible).
class NotationBall final : public engine::Component {
public:
    Ref<engine::SpriteRenderer> spriteRenderer;

    void SetMainColor(const Color& color) { spriteRenderer->color = color; }
    Color GetMainColor() const { return spriteRenderer->color; }
    void SetVisibility(bool value) { change(visible_, value); }
    void SetActive(bool value) { change(active_, value); }

    FIELDS(spriteRenderer)

private:
    void change(bool& flag, bool value);

    bool visible_ = false, active_ = false;
};

}  // namespace Kelvaro::Notation
