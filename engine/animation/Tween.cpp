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

    Change(TweenedProperty changed, SceneObject& object, T to, bool isRelative, Read read, Write write)
        : TweenMotion(changed),
          object_(object),
          to_(to),
          isRelative_(isRelative),
          read_(read),
          write_(write) {}

    void begin() override {
        from_ = read_(object_);
        if constexpr (!std::is_same_v<T, Color>)
            if (isRelative_) to_ += from_;
    }
    void show(float share) override { write_(object_, mix(from_, to_, share)); }

private:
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
    Punch(SceneObject& object, Vec3 amount, int vibrations, float elasticity)
        : TweenMotion(TweenedProperty::Scale),
          object_(object),
          amount_(amount),
          swings_(std::max(2 * vibrations - 1, 1)),
          elasticity_(elasticity) {}

    bool startsFromRest() const override { return true; }
    void begin() override { rest_ = object_.transform.localScale(); }
    void show(float share) override {
        object_.transform.setLocalScale(share >= 1 ? rest_ : rest_ + amount_ * strength(share));
    }

private:
    /// Outward and inward swings take turns, each weaker than the one before.
    float strength(float share) const {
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

/// Catmull-Rom: a curve through all the points.
Vec3 smoothPoint(const std::vector<Vec3>& points, std::size_t index, float share) {
    const auto at = [&](std::ptrdiff_t i) {
        return points[std::size_t(std::clamp<std::ptrdiff_t>(i, 0, std::ptrdiff_t(points.size()) - 1))];
    };
    const auto i = std::ptrdiff_t(index);
    const Vec3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    const float t = share;
    return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                   (3.f * b - a - 3.f * c + d) * t * t * t);
}

class Journey : public TweenMotion {
public:
    Journey(SceneObject& object, std::vector<Vec3> points, Tween::Path path)
        : TweenMotion(TweenedProperty::Place), object_(object), points_(std::move(points)), path_(path) {}

    void begin() override {
        points_.insert(points_.begin(), object_.transform.position());
        if (path_ == Tween::Path::Smooth) smoothen();
        for (std::size_t i = 0; i < points_.size(); ++i)
            lengths_.push_back(i == 0 ? 0 : lengths_.back() + glm::distance(points_[i - 1], points_[i]));
    }

    void show(float share) override {
        const float length = share * lengths_.back();
        auto next = std::upper_bound(lengths_.begin(), lengths_.end(), length);
        const std::size_t i =
            std::clamp<std::size_t>(std::size_t(next - lengths_.begin()), 1, points_.size() - 1);
        const float piece = lengths_[i] - lengths_[i - 1];
        const float along = piece == 0 ? 1 : (length - lengths_[i - 1]) / piece;
        object_.transform.setPosition(mix(points_[i - 1], points_[i], along));
    }

private:
    void smoothen() {
        constexpr int pieces = 16;
        std::vector<Vec3> fine{points_.front()};
        for (std::size_t i = 0; i + 1 < points_.size(); ++i) {
            for (int piece = 1; piece < pieces; ++piece)
                fine.push_back(smoothPoint(points_, i, float(piece) / pieces));
            fine.push_back(points_[i + 1]);
        }
        points_ = std::move(fine);
    }

    SceneObject& object_;
    std::vector<Vec3> points_;
    std::vector<float> lengths_;  // from the start to each point
    Tween::Path path_;
};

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

Drawable& drawableOf(SceneObject& object) {
    if (auto* drawable = object.get<Drawable>()) return *drawable;
    throw std::logic_error(object.path() + " has nothing to be seen whose colour could change");
}

Vec3 place(SceneObject& object) { return object.transform.position(); }
Vec3 localPlace(SceneObject& object) { return object.transform.localPosition(); }
void setLocalPlace(SceneObject& object, const Vec3& point) { object.transform.setLocalPosition(point); }
Vec3 scaleOf(SceneObject& object) { return object.transform.localScale(); }
void setScale(SceneObject& object, const Vec3& scale) { object.transform.setLocalScale(scale); }

template <class Motion, class... Arguments>
void addMotion(TweenRun& run, float seconds, Arguments&&... arguments) {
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
    addMotion<Change<Vec2>>(
        *run_, seconds, TweenedProperty::Place, *run_->object, position, false,
        [](SceneObject& o) { return o.getOrAdd<Box>().position; },
        [](SceneObject& o, const Vec2& point) { o.getOrAdd<Box>().position = point; });
    return *this;
}

Tween& Tween::moveBy(Vec3 way, float seconds) {
    addMotion<Change<Vec3>>(*run_, seconds, TweenedProperty::Place, *run_->object, way, true, &localPlace,
                            &setLocalPlace);
    return *this;
}

Tween& Tween::moveAlong(std::vector<Vec3> worldPoints, float seconds, Path path) {
    if (worldPoints.empty()) return wait(seconds);
    addMotion<Journey>(*run_, seconds, *run_->object, std::move(worldPoints), path);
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
    drawableOf(*run_->object);
    addMotion<Change<Color>>(
        *run_, seconds, TweenedProperty::Color, *run_->object, color, false,
        [](SceneObject& o) { return drawableOf(o).color; },
        [](SceneObject& o, const Color& now) { drawableOf(o).color = now; });
    return *this;
}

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
    run_->last().ease = ease;
    run_->last().overshoot = overshoot;
    return *this;
}

Tween& Tween::repeat(int times) {
    run_->add({.rounds = times});
    return *this;
}

Tween& Tween::delay(float seconds) {
    run_->delay = seconds;
    return *this;
}

Tween& Tween::inRealTime() {
    run_->isInRealTime = true;
    return *this;
}

bool Tween::isRunning() const { return run_ && !run_->isOver && run_->object; }

void Tween::pause() {
    if (run_) run_->isPaused = true;
}

void Tween::resume() {
    if (run_) run_->isPaused = false;
}

void Tween::rewind() {
    if (isRunning()) run_->rewind();
}

void Tween::stop() {
    if (run_) run_->isOver = true;
}

void Tween::await_suspend(Routine::Frame routine) const {
    routine.promise().wait = until([tween = *this] { return !tween.isRunning(); });
}

Tween tween(SceneObject& object) { return tweens().add(object); }
Tween tween(const Component& component) { return tween(component.object()); }

}  // namespace engine
