/*
 * Draws ten dots on a circle that fits its area and fades them by how long ago the turn passed
 * them; nothing is kept between frames, as the turn comes from the clock.
 */
#include "engine/ui/forms/Spinner.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/shapes/BoxLook.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Spinner);

void Spinner::draw(Painter& painter) {
    constexpr int dots = 10;
    const Rect rect = area();
    const float size = std::min(rect.size.x, rect.size.y), dot = size * 0.15f, reach = (size - dot) / 2;
    const float turn = float(std::fmod(Time::realNow / period, 1));
    for (int i = 0; i < dots; ++i) {
        // At a turn of 0.25, dot 2 has an age of 0.05 and is nearly opaque, while dot 3 has 0.95
        // and is faint.
        const float around = float(i) / dots, age = std::fmod(turn - around + 1, 1.f);
        const float angle = around * 2 * float(M_PI);
        const Vec2 center = rect.center() + Vec2(std::sin(angle), std::cos(angle)) * reach;
        const Color paint = shownColor().withAlpha(shownColor().a * (1 - 0.85f * age));
        painter.box(transform().matrix(), {center - dot / 2, Vec2(dot)}, paint, {.cornerRadius = dot / 2});
    }
}

}  // namespace engine
