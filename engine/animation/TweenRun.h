#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "engine/animation/Ease.h"
#include "engine/core/Object.h"

namespace engine {

class SceneObject;

/// What two tweens of one object can't change at the same time.
enum class TweenedProperty { None, Place, Angle, Scale, Color };

/// One value on its way.
class TweenMotion {
public:
    const TweenedProperty property;

    explicit TweenMotion(TweenedProperty changed) : property(changed) {}
    virtual ~TweenMotion() = default;

    /// Whether the change that it interrupts has to come to its end first.
    virtual bool startsFromRest() const { return false; }

    /// Notes where it starts from. Once, before it is first shown.
    virtual void begin() = 0;
    /// 0 is the start and 1 the end; eases may go a little beyond.
    virtual void show(float share) = 0;
};

/// The steps of one tween, and how far it has come.
class TweenRun : public Object {
public:
    struct Step {
        std::unique_ptr<TweenMotion> motion;
        TweenMotion* backwards = nullptr;  // the motion of another step, shown from its end
        std::function<void()> call;
        int rounds = 0;  // of all steps before this one; below 0 without end
        float seconds = 0;
        Ease ease = usualEase;
        float overshoot = usualOvershoot;

        int roundsDone = 0;
        bool hasBegun = false;

        TweenMotion* moves() const { return motion ? motion.get() : backwards; }
        void show(float share);
    };

    explicit TweenRun(SceneObject& object);

    Step& add(Step step);
    Step& last() { return steps_.back(); }
    bool isEmpty() const { return steps_.empty(); }

    void step();
    void rewind();
    /// Brings the property to where it would come to rest.
    void settle(TweenedProperty property);
    bool isChanging(TweenedProperty property) const;

    Ref<SceneObject> object;
    float delay = 0;
    bool isInRealTime = false;
    bool isPaused = false;
    bool isOver = false;

private:
    void begin(Step& step);
    bool startsNextRound(Step& marker);
    bool isEndless() const;

    std::deque<Step> steps_;  // each stays where it is: a call may add more
    std::size_t current_ = 0;
    float elapsed_ = 0;        // of the current step
    bool isUnderWay_ = false;  // the current step has begun in this round
    long madeInFrame_;
};

}  // namespace engine
