#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/scene/Routine.h"

namespace engine {

class Component;
class SceneObject;
class TweenRun;

/// Changes something about an object over time: steps that follow one another, each told what to
/// reach and in how many seconds.
///
///     tween(card).moveTo(box, 0.3f).ease(Ease::OutBack).then([this] { settle(); });
///     tween(lamp).rotateBy(15, 0.5f).ease(Ease::InOutSine).back().forever();
///     co_await tween(door).scaleTo(0, 0.2f);
///
/// What should happen side by side takes a tween each. A step takes its place, angle, scale or
/// colour from any other tween that is changing the same of that object, and that one ends. A
/// step starts from what it finds; at its end the value is exactly the one asked for, and a
/// time of 0 reaches it in the next update. A tween goes on while its object is switched off and
/// ends when that is destroyed.
///
/// A `Tween` may be kept to steer it later; it reads as ended from the moment it is.
class Tween {
public:
    static constexpr int endless = -1;

    Tween() = default;

    // Steps.

    Tween& moveTo(Vec3 worldPoint, float seconds);
    Tween& moveTo(Vec2 worldPoint, float seconds);  // keeps its depth
    Tween& moveToLocal(Vec3 point, float seconds);
    /// The position of its box on a canvas, from its anchors.
    Tween& moveToAnchored(Vec2 position, float seconds);
    Tween& moveBy(Vec3 way, float seconds);  // within its parent
    /// Degrees about z, against the clock; the shorter way round.
    Tween& rotateTo(float degrees, float seconds);
    Tween& rotateBy(float degrees, float seconds);
    Tween& scaleTo(float scale, float seconds);  // width and height
    Tween& scaleTo(Vec3 scale, float seconds);
    /// Swells by `amount` and swings back, `vibrations` times and each time less. Elasticity, 0 to
    /// 1, is how far it swings to the other side in between. It first brings the change of scale
    /// that it interrupts to where that would have ended, so however often it comes, the scale
    /// stays what it was.
    Tween& punchScale(Vec3 amount, float seconds, int vibrations = 1, float elasticity = 1);
    /// Of everything to be seen that the object itself has.
    Tween& colorTo(Color color, float seconds);
    Tween& fadeTo(float alpha, float seconds);
    /// Tells `each` a value between the two in every update, at last exactly `to`.
    Tween& value(float from, float to, float seconds, std::function<void(float)> each);
    Tween& value(Vec3 from, Vec3 to, float seconds, std::function<void(Vec3)> each);
    Tween& value(Color from, Color to, float seconds, std::function<void(Color)> each);
    /// The step before, backwards.
    Tween& back();
    Tween& wait(float seconds);
    Tween& then(std::function<void()> call);

    // About the step before.

    Tween& ease(Ease ease, float overshoot = usualOvershoot);

    // About the whole.

    /// All steps so far, that many times in all; each time from where they first started.
    Tween& repeat(int times);
    Tween& forever() { return repeat(endless); }
    /// Waits once, before the first step.
    Tween& delay(float seconds);
    /// Goes on while the game is paused.
    Tween& inRealTime();

    // Steering.

    bool isRunning() const;
    void pause();
    void resume();
    /// Back to where it started, and waits there to be resumed.
    void rewind();
    /// Ends it where it is. Steps still to come, calls included, are dropped.
    void stop();

    // For `co_await` in a routine: until it has ended.

    bool await_ready() const { return !isRunning(); }
    void await_suspend(Routine::Frame routine) const;
    void await_resume() const {}

private:
    friend class Tweens;
    explicit Tween(TweenRun& run);

    Ref<TweenRun> run_;
};

Tween tween(SceneObject& object);
Tween tween(const Component& component);  // of its object

}  // namespace engine
