#include "engine/ui/forms/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvent.h"
#include "engine/input/Touches.h"
#include "engine/ui/Box.h"
#include "engine/ui/Focus.h"

namespace engine {

REGISTER(ScrollView);

namespace {
constexpr float wheelStep = 140;  // canvas units
constexpr float flick = 250;      // units per second; a page is turned from there on
constexpr float catchingPace = 150;
constexpr float margin = 64;  // around what is to be seen: a field has its caption and what is wrong
}  // namespace

void ScrollView::onEnable() {
    hasShown_ = false;
    restTime_ = 0;
}

Vec2 ScrollView::viewSize() const { return get<Box>() ? get<Box>()->area().size : Vec2(1); }

float ScrollView::share(int axis) const {
    if (asked_[axis]) return *asked_[axis];
    const float range = axes_[axis].range();
    return range > 0 ? axes_[axis].offset() / range : 0;
}

void ScrollView::setNormalizedPosition(Vec2 position) {
    setHorizontalPosition(position.x);
    setVerticalPosition(position.y);
}

void ScrollView::setHorizontalPosition(float position) {
    axes_[0].stop();
    asked_[0] = std::clamp(position, 0.f, 1.f);
}

void ScrollView::setVerticalPosition(float position) {
    axes_[1].stop();
    asked_[1] = 1 - std::clamp(position, 0.f, 1.f);
}

void ScrollView::stop() {
    for (ScrollAxis& axis : axes_) axis.stop();
}

void ScrollView::reveal(const Box& box, bool atOnce) {
    measure();
    const Bounds world = box.worldBounds();
    const Rect view = get<Box>()->area();
    const Vec2 low = transform().toLocal(world.min()), high = transform().toLocal(world.max());
    const Vec2 before = Vec2(view.min.x - low.x, high.y - view.max().y) + margin;  // hidden at the start
    const Vec2 behind = Vec2(high.x - view.max().x, view.min.y - low.y) + margin;  // and at the end
    for (int axis = 0; axis < 2; ++axis) {
        if (!scrolls(axis)) continue;
        if (before[axis] <= 0 && behind[axis] <= 0) continue;
        // Of what is larger than the view, the start counts.
        const float move = before[axis] > 0 ? -before[axis] : std::min(behind[axis], -before[axis]);
        if (atOnce)
            axes_[axis].set(axes_[axis].offset() + move);
        else
            axes_[axis].glideTo(axes_[axis].offset() + move);
    }
}

int ScrollView::page() const {
    const int axis = mainAxis();
    return int(std::lround(axes_[axis].offset() / std::max(viewSize()[axis], 1.f)));
}

int ScrollView::pageCount() const {
    const int axis = mainAxis();
    return 1 + int(std::ceil(axes_[axis].range() / std::max(viewSize()[axis], 1.f) - 0.01f));
}

void ScrollView::showPage(int page) {
    const int axis = mainAxis();
    const float offset = float(std::clamp(page, 0, pageCount() - 1)) * viewSize()[axis];
    if (axes_[axis].offset() != std::min(offset, axes_[axis].range())) axes_[axis].glideTo(offset);
}

/// A flick turns one page; else the nearest one comes.
void ScrollView::snap() {
    const ScrollAxis& axis = axes_[mainAxis()];
    const float pages = axis.offset() / std::max(viewSize()[mainAxis()], 1.f);
    const float speed = axis.speed();
    showPage(int(speed > flick ? std::ceil(pages) : speed < -flick ? std::floor(pages) : std::round(pages)));
}

float ScrollView::visibleShare(int axis) const {
    const float view = viewSize()[axis];
    return view / std::max(view + axes_[axis].range(), 1.f);
}

/// A finger that comes down on a moving list stops it, and taps nothing by that.
void ScrollView::onFrame() {
    if (pace_ > catchingPace && !isHeld() && touches().withholdTaps(object())) stop();
}

void ScrollView::onBeginDrag(PointerEvent& event) {
    const bool hasMore = (isHorizontal && axes_[0].range() > 0) || (isVertical && axes_[1].range() > 0);
    if (!hasMore) return event.pass();
    const Vec2 way = glm::abs(event.position - event.pressPosition);
    const bool isAcross = isHorizontal != isVertical && (isHorizontal ? way.y > way.x : way.x > way.y);
    if (isAcross && object().parent() && object().parent()->getAbove<ScrollView>()) return event.pass();
    event.isCarrying = false;
    finger_ = transform().toLocal(event.pointOn(transform()));
    for (int axis = 0; axis < 2; ++axis)
        if (scrolls(axis)) axes_[axis].grab();
}

void ScrollView::onDrag(PointerEvent& event) {
    const Vec2 now = transform().toLocal(event.pointOn(transform()));
    axes_[0].drag(finger_.x - now.x);
    axes_[1].drag(now.y - finger_.y);
    finger_ = now;
}

/// What the finger came down on has the keyboard now, but the person wants to be where they have scrolled to.
void ScrollView::onEndDrag(PointerEvent&) {
    for (ScrollAxis& axis : axes_) axis.letGo();
    focused_ = focus().holder();
    if (snapsToPages) snap();
}

void ScrollView::onScroll(PointerEvent& event) {
    Vec2 way(event.wheel.x, -event.wheel.y);
    if (!isVertical && way.x == 0) way.x = way.y;
    bool hasMoved = false;
    for (int axis = 0; axis < 2; ++axis) {
        if (!scrolls(axis) || way[axis] == 0 || axes_[axis].range() == 0) continue;
        axes_[axis].glideBy(way[axis] * wheelStep);
        hasMoved = true;
    }
    if (!hasMoved) event.pass();
}

void ScrollView::onLateFrame() {
    followFocus();
    pace_ = 0;
    for (ScrollAxis& axis : axes_) {
        const float before = axis.offset();
        axis.isInertial = isInertial;
        axis.isElastic = isElastic;
        axis.step(Time::realDelta);
        if (Time::realDelta > 0) pace_ = std::max(pace_, std::abs(axis.offset() - before) / Time::realDelta);
    }
    if (snapsToPages && !isMoving() && input().touchCount() == 0) snap();
}

/// Whoever gets about by keyboard has to see where they are. Nothing moves away under a finger, though.
void ScrollView::followFocus() {
    if (input().touchCount() > 0) return;
    Control* control = focus().holder();
    if (focused_ == control) return;
    focused_ = control;
    const Box* box = control && control->object().isBelow(object()) ? control->get<Box>() : nullptr;
    if (box) reveal(*box);
}

/// After everything has its place, so that what was added in this frame counts.
void ScrollView::onBeforeDraw() {
    measure();
    placeContent();
    restTime_ += Time::realDelta;
    const Vec2 offset(axes_[0].offset(), axes_[1].offset());
    if (hasShown_ && offset == shown_) return;
    const bool isFirst = !std::exchange(hasShown_, true);
    shown_ = offset;
    restTime_ = 0;
    if (!isFirst) onValueChanged(normalizedPosition());
}

void ScrollView::measure() {
    if (!content || !get<Box>()) return;
    const Vec2 view = viewSize(), whole = content->area().size;
    for (int axis = 0; axis < 2; ++axis) {
        if (!scrolls(axis)) continue;
        axes_[axis].measure(whole[axis] - view[axis], view[axis]);
        if (auto asked = std::exchange(asked_[axis], std::nullopt))
            axes_[axis].set(*asked * axes_[axis].range());
    }
}

/// What is smaller than the view stands where its anchors have it.
void ScrollView::placeContent() {
    if (!content || !get<Box>()) return;
    const Rect view = get<Box>()->area(), whole = content->area();
    const Vec2 anchor = glm::mix(content->anchorMin, content->anchorMax, content->pivot);
    const Vec2 start(view.min.x - whole.min.x, view.max().y - whole.max().y);
    Vec3 place = content->transform().localPosition();
    for (int axis = 0; axis < 2; ++axis) {
        if (!scrolls(axis)) continue;
        const float offset = axis == 0 ? -axes_[axis].offset() : axes_[axis].offset();
        place[axis] = whole.size[axis] > view.size[axis]
                          ? start[axis] + offset
                          : view.min[axis] + view.size[axis] * anchor[axis] + offset;
    }
    if (place != content->transform().localPosition()) content->transform().setLocalPosition(place);
}

}  // namespace engine
