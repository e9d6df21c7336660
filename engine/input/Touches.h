#pragma once

#include <vector>

#include "engine/core/Describe.h"
#include "engine/core/Service.h"
#include "engine/input/PointerEvent.h"

namespace engine {

class Component;
struct Hit;
struct Pointer;

/// Turns what fingers and the mouse do into the hooks of components, once a frame.
///
/// A canvas lies above the world: what takes hits on one keeps them from all that is below. A tap
/// ends in onClick, a slide in onPointerEnter and onPointerExit, and whoever drags hears
/// onBeginDrag, onDrag, then onDrop on the thing below, then onEndDrag, even when the drop has
/// hidden or destroyed what was dragged.
class Touches : public Service<Touches> {
public:
    /// How far a finger may stray before it drags instead of taps, in centimetres.
    float dragThreshold = 0.3f;

    void step();
    /// Whether that pointer was pressed on a canvas. Whoever asks `input()` itself, to pick things
    /// up in the world, leaves those presses alone.
    bool isOnCanvas(int pointer = 0) const;
    /// Whatever is pressed on or below this object won't be tapped by that: the finger came down to
    /// stop a moving list. Gives whether there was any.
    bool withholdTaps(const SceneObject& area);
    /// Lets go of all that is held on or below this object. What it asks is new, and a finger that was there
    /// before doesn't answer it.
    void letGo(const SceneObject& area);
    /// Whether a tap there wouldn't count now: it would be the second half of a double tap, for something
    /// that has only appeared since the first.
    bool isSecondHalf(Vec2 position) const;

private:
    /// The components of one object that take part in one kind of touch.
    struct Takers {
        Ref<SceneObject> object;
        std::vector<Ref<Component>> components;
    };

    struct Press {
        Vec2 position{0};
        double at = 0;      // seconds of real time
        double madeAt = 0;  // on a slow computer it waits for its frame
        int thing = 0;      // the id of what a tap there is for; 0: none
    };

    struct Touch {
        int pointer = 0;
        PointerEvent event;
        Press start;
        bool isOnCanvas = false;
        bool hasStrayed = false;  // past the threshold
        bool isSliding = false;   // has left what it came down on
        bool hasCompany = false;  // another finger has come down since
        Takers press, click, drag, over;
    };

    static Hit hitAt(Vec2 position);
    static const SceneObject* tappedBy(const Hit& hit);
    bool isSecondHalf(const Press& press, const SceneObject& thing) const;
    using Hook = void (Component::*)(PointerEvent&);

    /// It was quick and short: a tap by a small hand rather than a drag.
    static bool hasSlipped(const Touch& touch);
    static bool hasOnlyHeld(const Touch& touch);
    void press(const Pointer& pointer);
    void move(Touch& touch, const Pointer& pointer);
    void slide(Touch& touch);
    void beginDrag(Touch& touch);
    void release(Touch& touch);
    void endPress(Touch& touch);
    void hover(const Pointer& pointer);
    void scroll(Vec2 position, Vec2 steps);
    bool isDragged(const SceneObject* object) const;

    static bool isWithin(const Touch& touch, const SceneObject& area);
    static bool hasLostItsThing(const Touch& touch);

    static Takers takersAbove(SceneObject* object, bool Hooks::*kind);
    static void tell(const Takers& takers, const char* name, Hook hook, PointerEvent& event);
    /// Asks upwards until someone doesn't pass it on; that one is returned.
    static Takers offer(SceneObject* from, bool Hooks::*kind, const char* name, Hook hook,
                        PointerEvent& event);

    std::vector<Touch> touches_;
    std::vector<Press> latestTaps_;
    Takers hovered_;
};

inline Touches& touches() { return Touches::current(); }

}  // namespace engine
