#pragma once

#include <map>

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

namespace engine {

class Box;

/// What a finger takes along and lets go, and what then goes back to its place, unless it has found another.
/// Those below say what it counts for where it was let go:
///
///     class Coin : public Carried {
///         void letGo(Vec3 point) override { if (slot->isUnder(point)) settleIn(slot->object()); }
///     };
class Carried : public Component {
public:
    bool isCarried() const { return isCarried_; }
    /// For `letGo`. Small fingers slip, and children change their minds: it is let go on what the finger had
    /// touched to take it, or within half the width of that from there.
    bool hasComeBack() const { return hasComeBack_; }
    /// Goes to its place, and gets its own size back.
    void goHome();
    /// That is its place from now on.
    void settleIn(SceneObject& place);

    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;
    /// After the tweens: what it lies in may move away from under it.
    void onLateFrame() override {
        if (isCarried_) follow(finger_);
    }

protected:
    /// How it goes home. At once where it takes no time.
    float secondsHome = 0.35f;
    Ease easeHome = Ease::OutCubic;

    /// What a finger takes that drags this: this, another one, or none, so that a list around it scrolls.
    virtual Carried* taken() { return this; }
    /// Holds it meanwhile, above all else. None: it stays below its parent, in front of the others.
    virtual SceneObject* layer() const { return nullptr; }
    virtual void lifted() {}
    /// The finger is at that point of the world.
    virtual void follow(Vec3 point) { transform().setPosition(point); }
    /// The finger has lifted there; not where it was taken away.
    virtual void letGo(Vec3 /*point*/) {}
    /// After that, in any case. Goes home as a rule.
    virtual void putDown() { goHome(); }
    virtual void cameHome() {}

private:
    struct Place {
        Ref<SceneObject> parent;
        int siblingIndex = 0;
        Vec3 position{0};
    };

    void take(const PointerEvent& event, const Box& touched);
    void release(const PointerEvent& event);

    std::map<int, Ref<Carried>> taken_;  // by the fingers that drag this
    bool isCarried_ = false, hasComeBack_ = false;
    bool isAway_ = false;  // from home, also on the way there
    Place home_;
    Tween wayHome_;
    Vec3 finger_{0}, takenAt_{0};  // in the world
    Bounds whereItLay_;
};

}  // namespace engine
