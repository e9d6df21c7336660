/*
 * Builds the steps of a tween and the motions that carry them out. The step methods add to the
 * TweenRun behind run_ and return the Tween, so that calls chain; the object itself changes only
 * when the run plays the step. A motion reads its start in begin and writes a value for a share of
 * the way in show. ease and back are about the step added last, so their place in the chain
 * matters.
 */
#include "engine/animation/Tween.h"

#include <cmath>
#include <numbers>

#include "engine/animation/TweenRun.h"
#include "engine/animation/Tweens.h"
#include "engine/graphics/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"

namespace engine {

namespace {

using glm::mix;

/// A value of the object that goes from what it is to another.
template <class T>
class Change : public TweenMotion {
public:
    using Read = T (*)(SceneObject&);
    using Write = void (*)(SceneObject&, const T&);

    // read and write are plain function pointers, so the lambdas given for them cannot capture
    // anything; all they need comes from the object.
    Change(TweenedProperty changed, SceneObject& object, T to, bool isRelative, Read read, Write write)
        : TweenMotion(changed),
          object_(object),
          to_(to),
          isRelative_(isRelative),
          read_(read),
          write_(write) {}

    // Must run only once for a motion: a relative goal becomes an absolute one here, and a second
    // call would add the start again. TweenRun sees to that with hasBegun.
    void begin() override {
        from_ = read_(object_);
        if constexpr (!std::is_same_v<T, Color>)
            if (isRelative_) to_ += from_;
    }
    // The share has been eased already and may lie outside 0 to 1, in which case mix goes beyond
    // from_ or to_.
    void show(float share) override { write_(object_, mix(from_, to_, share)); }

private:
    // A plain reference, so the object has to be there whenever begin or show is called.
    SceneObject& object_;
    T from_{}, to_;
    bool isRelative_;
    Read read_;
    Write write_;
};

class Turn : public TweenMotion {
public:
    Turn(SceneObject& object, float degrees, bool isRelative)
        : TweenMotion(TweenedProperty::Angle), object_(object), to_(degrees), isRelative_(isRelative) {}

    void begin() override {
        from_ = object_.transform.localAngle();
        // Shifts the start rather than the goal, so that it ends on the very number asked for.
        // From 350 to 10 the remainder of -340 is 20, so it starts at -10 and turns 20 degrees. A
        // relative turn is not shortened: 720 goes round twice.
        if (isRelative_)
            to_ += from_;
        else
            from_ = to_ - std::remainder(to_ - from_, 360.f);  // the same angle, from the nearer side
    }
    void show(float share) override { object_.transform.setLocalAngle(mix(from_, to_, share)); }

private:
    SceneObject& object_;
    float from_ = 0, to_;
    bool isRelative_;
};

class Punch : public TweenMotion {
public:
    // Each vibration but the last is followed by an inward swing: 3 vibrations make 5 swings. At
    // least one swing is kept, since strength divides by their number.
    Punch(SceneObject& object, Vec3 amount, int vibrations, float elasticity)
        : TweenMotion(TweenedProperty::Scale),
          object_(object),
          amount_(amount),
          swings_(std::max(2 * vibrations - 1, 1)),
          elasticity_(elasticity) {}

    // Makes TweenRun::begin settle the scale change it interrupts before ending it, so that rest_
    // is not read halfway through a swing.
    bool startsFromRest() const override { return true; }
    void begin() override { rest_ = object_.transform.localScale(); }
    void show(float share) override {
        object_.transform.setLocalScale(share >= 1 ? rest_ : rest_ + amount_ * strength(share));
    }

private:
    /// Outward and inward swings take turns, each weaker than the one before.
    float strength(float share) const {
        // The whole part is the number of the swing, the rest is how far that has come. With 3
        // swings, a share of 0.5 is the middle of swing 1, an inward one: (1 - 1/3) * -elasticity,
        // times a sine of 1.
        const float swing = std::floor(share * float(swings_));
        const bool isInward = int(swing) % 2 == 1;
        const float height = (1 - swing / float(swings_)) * (isInward ? -elasticity_ : 1);
        return height * std::sin(std::numbers::pi_v<float> * (share * float(swings_) - swing));
    }

    SceneObject& object_;
    Vec3 amount_, rest_{1};
    int swings_;
    float elasticity_;
};

// Changes nothing of the object itself: both ends are given, so begin has nothing to read, and
// show hands the value to each_.
template <class T>
class ValueChange : public TweenMotion {
public:
    ValueChange(T from, T to, std::function<void(T)> each)
        : TweenMotion(TweenedProperty::None), from_(from), to_(to), each_(std::move(each)) {}
    void begin() override {}
    void show(float share) override { each_(mix(from_, to_, share)); }

private:
    T from_, to_;
    std::function<void(T)> each_;
};

// Looked up anew at every read and write, so nothing is kept that could go stale between frames.
Drawable& drawableOf(SceneObject& object) {
    if (auto* drawable = object.get<Drawable>()) return *drawable;
    throw std::logic_error(object.path() + " has nothing to be seen whose colour could change");
}

// In the world, while localPlace is within the parent. Motions of either kind count as
// TweenedProperty::Place, so they displace one another.
Vec3 place(SceneObject& object) { return object.transform.position(); }
Vec3 localPlace(SceneObject& object) { return object.transform.localPosition(); }
void setLocalPlace(SceneObject& object, const Vec3& point) { object.transform.setLocalPosition(point); }
Vec3 scaleOf(SceneObject& object) { return object.transform.localScale(); }
void setScale(SceneObject& object, const Vec3& scale) { object.transform.setLocalScale(scale); }

template <class Motion, class... Arguments>
void addMotion(TweenRun& run, float seconds, Arguments&&... arguments) {
    // The step keeps its preset ease until Tween::ease is called right after.
    run.add({.motion = std::make_unique<Motion>(std::forward<Arguments>(arguments)...), .seconds = seconds});
}

}  // namespace

Tween::Tween(TweenRun& run) : run_(&run) {}

Tween& Tween::moveTo(Vec3 worldPoint, float seconds) {
    addMotion<Change<Vec3>>(*run_, seconds, TweenedProperty::Place, *run_->object, worldPoint, false, &place,
                            [](SceneObject& o, const Vec3& point) { o.transform.setPosition(point); });
    return *this;
}

Tween& Tween::moveTo(Vec2 worldPoint, float seconds) {
    addMotion<Change<Vec2>>(
        *run_, seconds, TweenedProperty::Place, *run_->object, worldPoint, false,
        [](SceneObject& o) { return Vec2(place(o)); },
        [](SceneObject& o, const Vec2& point) {
            // Depth is read again at every write, so something else may change it meanwhile.
            o.transform.setPosition({point, place(o).z});
        });
    return *this;
}

Tween& Tween::moveToLocal(Vec3 point, float seconds) {
    addMotion<Change<Vec3>>(*run_, seconds, TweenedProperty::Place, *run_->object, point, false, &localPlace,
                            &setLocalPlace);
    return *this;
}

Tween& Tween::moveToAnchored(Vec2 position, float seconds) {
    // An object without a Box gets one when the step begins, not when it is added.
    addMotion<Change<Vec2>>(
        *run_, seconds, TweenedProperty::Place, *run_->object, position, false,
        [](SceneObject& o) { return o.getOrAdd<Box>().position; },
        [](SceneObject& o, const Vec2& point) { o.getOrAdd<Box>().position = point; });
    return *this;
}

Tween& Tween::moveBy(Vec3 way, float seconds) {
    // The way is added to the place found when the step first begins. Repeated rounds therefore
    // cover the same stretch instead of going further each time.
    addMotion<Change<Vec3>>(*run_, seconds, TweenedProperty::Place, *run_->object, way, true, &localPlace,
                            &setLocalPlace);
    return *this;
}

Tween& Tween::rotateTo(float degrees, float seconds) {
    addMotion<Turn>(*run_, seconds, *run_->object, degrees, false);
    return *this;
}

Tween& Tween::rotateBy(float degrees, float seconds) {
    addMotion<Turn>(*run_, seconds, *run_->object, degrees, true);
    return *this;
}

Tween& Tween::scaleTo(float scale, float seconds) {
    // The z scale is taken at this call, not when the step begins.
    return scaleTo(Vec3(scale, scale, scaleOf(*run_->object).z), seconds);
}

Tween& Tween::scaleTo(Vec3 scale, float seconds) {
    addMotion<Change<Vec3>>(*run_, seconds, TweenedProperty::Scale, *run_->object, scale, false, &scaleOf,
                            &setScale);
    return *this;
}

Tween& Tween::punchScale(Vec3 amount, float seconds, int vibrations, float elasticity) {
    addMotion<Punch>(*run_, seconds, *run_->object, amount, vibrations, elasticity);
    return *this;
}

Tween& Tween::colorTo(Color color, float seconds) {
    // Called only for its exception, so that an object without a Drawable fails here and not in
    // some later frame.
    drawableOf(*run_->object);
    addMotion<Change<Color>>(
        *run_, seconds, TweenedProperty::Color, *run_->object, color, false,
        [](SceneObject& o) { return drawableOf(o).color; },
        [](SceneObject& o, const Color& now) { drawableOf(o).color = now; });
    return *this;
}

// Writes alpha alone and leaves the other channels, yet counts as TweenedProperty::Color, so it
// and colorTo end each other.
Tween& Tween::fadeTo(float alpha, float seconds) {
    drawableOf(*run_->object);
    addMotion<Change<float>>(
        *run_, seconds, TweenedProperty::Color, *run_->object, alpha, false,
        [](SceneObject& o) { return drawableOf(o).color.a; },
        [](SceneObject& o, const float& now) { drawableOf(o).color.a = now; });
    return *this;
}

Tween& Tween::value(float from, float to, float seconds, std::function<void(float)> each) {
    addMotion<ValueChange<float>>(*run_, seconds, from, to, std::move(each));
    return *this;
}

Tween& Tween::value(Vec3 from, Vec3 to, float seconds, std::function<void(Vec3)> each) {
    addMotion<ValueChange<Vec3>>(*run_, seconds, from, to, std::move(each));
    return *this;
}

Tween& Tween::value(Color from, Color to, float seconds, std::function<void(Color)> each) {
    addMotion<ValueChange<Color>>(*run_, seconds, from, to, std::move(each));
    return *this;
}

Tween& Tween::back() {
    // Needs a step before it, whose motion it borrows instead of making one. Everything is read
    // from this reference before add extends the list it points into. The ease runs backwards too:
    // what ended gently now begins gently.
    const TweenRun::Step& step = run_->last();
    run_->add(
        {.backwards = step.moves(), .seconds = step.seconds, .ease = step.ease, .overshoot = step.overshoot});
    return *this;
}

Tween& Tween::wait(float seconds) {
    run_->add({.seconds = seconds});
    return *this;
}

Tween& Tween::then(std::function<void()> call) {
    run_->add({.call = std::move(call)});
    return *this;
}

Tween& Tween::ease(Ease ease, float overshoot) {
    // After back this changes only the way back; the step it reverses keeps its own ease.
    run_->last().ease = ease;
    run_->last().overshoot = overshoot;
    return *this;
}

Tween& Tween::repeat(int times) {
    // Adds a marker to the list. Steps added after it play once the rounds are done, which with
    // endless is never.
    run_->add({.rounds = times});
    return *this;
}

Tween& Tween::delay(float seconds) {
    // Kept beside the steps, so repeated rounds don't wait again.
    run_->delay = seconds;
    return *this;
}

Tween& Tween::inRealTime() {
    run_->isInRealTime = true;
    return *this;
}

// A Tween made without a run counts as ended, so awaiting it doesn't suspend the routine.
bool Tween::isRunning() const { return run_ && !run_->isOver && run_->object; }

void Tween::pause() {
    if (run_) run_->isPaused = true;
}

void Tween::resume() {
    if (run_) run_->isPaused = false;
}

void Tween::rewind() {
    // Does nothing to an ended run, since rewinding writes to the object.
    if (isRunning()) run_->rewind();
}

void Tween::stop() {
    // Only sets a mark, which TweenRun::step looks at before each step; so a call in then can stop
    // its own tween.
    if (run_) run_->isOver = true;
}

void Tween::await_suspend(Routine::Frame routine) const {
    // The condition holds its own copy of the Tween and doesn't depend on this one staying.
    routine.promise().wait = until([tween = *this] { return !tween.isRunning(); });
}

Tween tween(SceneObject& object) { return tweens().add(object); }
Tween tween(const Component& component) { return tween(component.object()); }

}  // namespace engine
