#include "engine/ui/forms/ScrollAxis.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float slowest = 8;        // units per second; less is standing still
constexpr float nearest = 0.25f;    // units; less is being there
constexpr float pull = 12;          // how fast an end or a goal draws the content, per second
constexpr float fingerMemory = 20;  // how fast an older speed of the finger is forgotten, per second

/// The further beyond its end, the less the content follows: never by half of the view.
float held(float beyond, float view) { return beyond * view / (view + 2 * std::abs(beyond)); }
float freed(float shown, float view) {
    const float most = view * 0.49f;
    const float s = std::clamp(shown, -most, most);
    return s * view / (view - 2 * std::abs(s));
}

}  // namespace

bool ScrollAxis::isMoving() const { return isHeld_ || hasGoal_ || speed_ != 0 || stretch() != 0; }

/// How far it is beyond an end.
float ScrollAxis::stretch() const { return offset_ - std::clamp(offset_, 0.f, range_); }

void ScrollAxis::measure(float range, float view) {
    const bool wasAtRest = !isMoving();
    range_ = std::max(range, 0.f);
    view_ = std::max(view, 1.f);
    if (wasAtRest) offset_ = std::clamp(offset_, 0.f, range_);
    if (hasGoal_) goal_ = std::clamp(goal_, 0.f, range_);
}

void ScrollAxis::set(float offset) {
    stop();
    offset_ = std::clamp(offset, 0.f, range_);
}

void ScrollAxis::glideTo(float offset) {
    if (isHeld_) return;
    stop();
    goal_ = std::clamp(offset, 0.f, range_);
    hasGoal_ = true;
}

void ScrollAxis::stop() {
    speed_ = fingerSpeed_ = 0;
    hasGoal_ = false;
}

void ScrollAxis::grab() {
    stop();
    isHeld_ = true;
    dragged_ = 0;
    finger_ = offset_ - stretch() + freed(stretch(), view_);
}

void ScrollAxis::drag(float distance) {
    if (!isHeld_) return;
    dragged_ += distance;
    finger_ += distance;
    const float end = std::clamp(finger_, 0.f, range_);
    offset_ = isElastic ? end + held(finger_ - end, view_) : end;
}

void ScrollAxis::letGo() {
    isHeld_ = false;
    speed_ = isInertial && stretch() == 0 ? fingerSpeed_ : 0;
}

void ScrollAxis::step(float seconds) {
    if (seconds <= 0) return;
    if (isHeld_) {
        const float share = 1 - std::exp(-fingerMemory * seconds);
        fingerSpeed_ += (dragged_ / seconds - fingerSpeed_) * share;
        dragged_ = 0;
        return;
    }
    const float drawn = 1 - std::exp(-pull * seconds);
    if (hasGoal_) {
        offset_ += (goal_ - offset_) * drawn;
        if (std::abs(goal_ - offset_) > nearest) return;
        offset_ = goal_;
        hasGoal_ = false;
        return;
    }
    offset_ += speed_ * seconds;
    speed_ *= std::pow(deceleration, seconds);
    if (!isElastic) offset_ = std::clamp(offset_, 0.f, range_);
    if (const float beyond = stretch(); beyond != 0) {
        speed_ *= std::exp(-2 * pull * seconds);
        offset_ -= std::abs(beyond) < nearest ? beyond : beyond * drawn;
    }
    if (std::abs(speed_) < slowest) speed_ = 0;
}

}  // namespace engine
