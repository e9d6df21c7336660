/*
 * Plays the steps of one tween frame by frame. step carries the frame's time through the list from
 * current_ and hands what one step leaves over to the next; a marker with rounds sends it back to
 * the first. Before a step moves anything, begin ends other runs that are changing the same
 * property of the object. isOver only marks the end, and the loop heeds it.
 */
#include "engine/animation/TweenRun.h"

#include "engine/animation/Tweens.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
// Lets a step of 0.3 end at a summed 0.29995 instead of a frame later.
constexpr float roundingError = 1e-4f;  // seconds
}

void TweenRun::Step::show(float share) {
    if (motion)
        motion->show(eased(ease, share, overshoot));
    else if (backwards)
        backwards->show(eased(ease, 1 - share, overshoot));
}

TweenRun::TweenRun(SceneObject& changed) : object(&changed), madeInFrame_(Time::frame) {}

TweenRun::Step& TweenRun::add(Step step) { return steps_.emplace_back(std::move(step)); }

void TweenRun::step() {
    // The frame in which it was made shows its start.
    float rest = madeInFrame_ == Time::frame ? 0 : isInRealTime ? Time::realDelta : Time::delta;
    if (delay > 0) {
        delay -= rest;
        if (delay > roundingError) return;
        // Time beyond the delay goes to the first step: a delay of 0.1 in a frame of 0.25 leaves
        // 0.15.
        rest = std::max(-delay, 0.f);
        delay = 0;
    }
    while (!isOver && !isPaused && current_ < steps_.size()) {
        Step& step = steps_[current_];
        if (step.rounds) {
            if (!startsNextRound(step)) return;
            continue;
        }
        if (!isUnderWay_) begin(step);
        elapsed_ += rest;
        // Past this test seconds is above 0, so the division is never by 0.
        if (elapsed_ + roundingError < step.seconds) {
            step.show(elapsed_ / step.seconds);
            return;
        }
        rest = std::max(elapsed_ - step.seconds, 0.f);
        // Moves on before show and call, so that a call which rewinds this run isn't undone
        // afterwards.
        elapsed_ = 0;
        isUnderWay_ = false;
        ++current_;
        step.show(1);
        if (step.call) step.call();
    }
    if (current_ >= steps_.size()) isOver = true;
}

/// False when that has to wait for the next frame, since a round takes no time.
bool TweenRun::startsNextRound(Step& marker) {
    // The steps have played once when the marker is first reached, so 3 rounds go back twice.
    if (marker.rounds > 0 && ++marker.roundsDone >= marker.rounds) {
        ++current_;
        return true;
    }
    bool takesTime = false;
    for (std::size_t i = 0; i < current_; ++i) {
        // Markers of inner repeats count afresh in each outer round.
        steps_[i].roundsDone = 0;
        takesTime |= steps_[i].seconds > roundingError;
    }
    current_ = 0;
    // Without this, endless rounds of no length would never leave the loop in step.
    return takesTime;
}

void TweenRun::begin(Step& step) {
    isUnderWay_ = true;
    TweenMotion* motion = step.moves();
    if (!motion) return;
    while (TweenRun* other = tweens().changing(*object, motion->property, *this)) {
        if (motion->startsFromRest()) other->settle(motion->property);
        other->isOver = true;
    }
    // Later rounds keep the start that was read first.
    if (step.motion && !std::exchange(step.hasBegun, true)) motion->begin();
}

bool TweenRun::isChanging(TweenedProperty property) const {
    if (isOver || current_ >= steps_.size() || !(isUnderWay_ || isPaused)) return false;
    const TweenMotion* motion = steps_[current_].moves();
    return motion && motion->property == property;
}

bool TweenRun::isEndless() const {
    return std::any_of(steps_.begin(), steps_.end(), [](const Step& step) { return step.rounds < 0; });
}

void TweenRun::rewind() {
    // From last to first, so the earliest start of a property is written last and stays.
    for (auto step = steps_.rbegin(); step != steps_.rend(); ++step) {
        if (step->hasBegun) step->motion->show(0);
        step->roundsDone = 0;
    }
    current_ = 0;
    elapsed_ = 0;
    isUnderWay_ = false;
    isPaused = true;
}

void TweenRun::settle(TweenedProperty property) {
    const bool hasStarted = isUnderWay_ || current_ > 0;
    if (!hasStarted) return;
    if (isEndless()) return rewind();
    for (; current_ < steps_.size(); ++current_) {
        Step& step = steps_[current_];
        TweenMotion* motion = step.moves();
        if (!motion || motion->property != property) continue;
        // A motion not yet begun starts from where the ones before it ended, so relative ones add
        // up.
        if (step.motion && !std::exchange(step.hasBegun, true)) motion->begin();
        step.show(1);
    }
}

}  // namespace engine
