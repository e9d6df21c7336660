#include "engine/ui/forms/Spinner.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Painter.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(Spinner);

namespace {
constexpr int dots = 10;
constexpr int corners = 16;  // of a dot
}  // namespace

void Spinner::draw(Painter& painter) {
    const Rect rect = area();
    const float size = std::min(rect.size.x, rect.size.y), dot = size * 0.075f, reach = size / 2 - dot;
    const float turn = float(std::fmod(Time::realNow / period, 1));
    static constexpr auto indices = [] {
        std::array<std::uint16_t, (corners - 2) * 3> made{};
        for (int i = 0; i < corners - 2; ++i)
            made[i * 3] = 0, made[i * 3 + 1] = std::uint16_t(i + 1), made[i * 3 + 2] = std::uint16_t(i + 2);
        return made;
    }();
    for (int i = 0; i < dots; ++i) {
        const float around = float(i) / dots, age = std::fmod(turn - around + 1, 1.f);
        const Color paint = shownColor().withAlpha(shownColor().a * (1 - 0.85f * age));
        auto direction = [](float share) {
            return Vec2(std::sin(share * 2 * float(M_PI)), std::cos(share * 2 * float(M_PI)));
        };
        std::array<Vertex, corners> outline;
        for (int corner = 0; corner < corners; ++corner) {
            const Vec2 point =
                rect.center() + direction(around) * reach + direction(float(corner) / corners) * dot;
            outline[corner] = {Vec3(transform().matrix() * glm::vec4(point, 0, 1)), Vec2(0.5f),
                               packed(paint)};
        }
        painter.triangles({}, outline, indices);
    }
}

}  // namespace engine
