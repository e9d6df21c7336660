#include "courses/map/ScrollViewKelvaroScript.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ScrollViewKelvaroScript);

void ScrollViewKelvaroScript::scrollToProfileImage(bool instant) {
    moveToGO(*playerIcon);
    if (instant) get<ScrollView>()->setHorizontalPosition(positionOf(*playerIcon));
}

void ScrollViewKelvaroScript::moveToGO(SceneObject& target) { followed_ = &target; }

float ScrollViewKelvaroScript::positionOf(const SceneObject& target) const {
    const Box& content = *get<ScrollView>()->content;
    const float view = get<Box>()->area().size.x, range = content.area().size.x - view;
    const float x = content.transform().toLocal(target.transform.position()).x - content.area().min.x;
    return range > 0 ? std::clamp((x - view / 2) / range, 0.f, 1.f) : 0;
}

void ScrollViewKelvaroScript::onLateFrame() {
    constexpr float nearEnough = 2e-4f;  // less than a pixel
    if (!followed_) return;
    ScrollView& view = *get<ScrollView>();
    const float now = view.horizontalPosition(), left = positionOf(*followed_) - now;
    if (std::abs(left) > nearEnough)
        view.setHorizontalPosition(now + left * (1 - std::exp(-scrollSpeed * Time::delta)));
}

}  // namespace Kelvaro
