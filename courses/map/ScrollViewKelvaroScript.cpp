/*
 * Glides the map's view towards an object or a fixed position. Requests merely store what to
 * follow or where to go, and the late frame step does the scrolling, renewing the goal from the
 * followed object each time. Positions run from 0 to 1 along the one axis in which the view
 * scrolls.
 */
#include "courses/map/ScrollViewKelvaroScript.h"

#include <cmath>

#include "courses/map/LevelLocationScript.h"
#include "courses/map/scrolling/Parallax.h"
#include "engine/core/Time.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ScrollViewKelvaroScript);

void ScrollViewKelvaroScript::onStart() {
    SceneObject& content = get<ScrollView>()->content->object();
    if (content.getBelow<ParallaxScript>()) content.getOrAdd<parallaxParentScript>();
}

void ScrollViewKelvaroScript::scrollToProfileImage(bool instant) {
    moveToGO(*playerIcon);
    // The jump is made at once, while the figure stays the followed object, so the view keeps to
    // it when it walks.
    if (instant) setPosition(positionOf(*playerIcon));
}

void ScrollViewKelvaroScript::scrollToLevelNr(int levelNr) {
    for (auto* node : object().getAll<LevelLocationScript>())
        if (node->levelNr == levelNr) moveToGO(node->object());
}

void ScrollViewKelvaroScript::scrollToXValue(float xPosition) {
    // A followed object would overwrite the goal in the next late frame.
    followed_ = nullptr;
    goal_ = std::clamp(xPosition, 0.f, 1.f);
}

void ScrollViewKelvaroScript::moveToGO(SceneObject& target) { followed_ = &target; }

void ScrollViewKelvaroScript::stopFollowing() {
    followed_ = nullptr;
    goal_.reset();
}

int ScrollViewKelvaroScript::axis() const { return get<ScrollView>()->isHorizontal ? 0 : 1; }

float ScrollViewKelvaroScript::positionOf(const SceneObject& target) const {
    const Box& content = *get<ScrollView>()->content;
    const float view = get<Box>()->area().size[axis()], range = content.area().size[axis()] - view;
    const float place =
        content.transform().toLocal(target.transform.position())[axis()] - content.area().min[axis()];
    // Centres the target in the view: with a content of 3000 and a view of 1000 the range is 2000,
    // and a target at 1500 gives (1500 - 500) / 2000 = 0.5. One at 300 is held at 0. Content that
    // fits into the view has no range to divide by, and stays at 0.
    return range > 0 ? std::clamp((place - view / 2) / range, 0.f, 1.f) : 0;
}

void ScrollViewKelvaroScript::setPosition(float position) {
    ScrollView& view = *get<ScrollView>();
    view.isHorizontal ? view.setHorizontalPosition(position) : view.setVerticalPosition(position);
}

void ScrollViewKelvaroScript::onLateFrame() {
    constexpr float nearEnough = 2e-4f;  // less than a pixel
    if (followed_) goal_ = positionOf(*followed_);
    // After stopFollowing() there is no goal, and the view is left where it is.
    if (!goal_) return;
    const float now = get<ScrollView>()->normalizedPosition()[axis()], left = *goal_ - now;
    // The exponential makes the glide independent of the frame rate: a step with scrollSpeed *
    // delta of 0.1 covers about 9.5% of what is left, and two steps of 0.05 cover the same.
    if (std::abs(left) > nearEnough) setPosition(now + left * (1 - std::exp(-scrollSpeed * Time::delta)));
}

}  // namespace Kelvaro
