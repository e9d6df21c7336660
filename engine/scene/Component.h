#pragma once

#include <functional>

#include "engine/core/Describe.h"
#include "engine/core/Object.h"
#include "engine/scene/Routine.h"

namespace engine {

class SceneObject;
class Transform;
class Drawable;
class Layout;
struct PointerEvent;

/// What a scene object can do. A component is a class with a few public fields, a few operations
/// and those of the hooks below that it needs; see Describe.h for how scene files come to know it.
///
/// An error thrown from a hook is logged with the component's name and place; the app goes on.
class Component : public Object {
public:
    ~Component() override;

    SceneObject& object() const { return *object_; }
    Transform& transform() const;
    const ClassInfo& classInfo() const { return *class_; }
    /// The nearest component of this class on the same object.
    template <class T>
    T* get() const;

    bool isEnabled() const { return isEnabled_; }
    void setEnabled(bool enabled);
    bool isActiveAndEnabled() const { return isRunning_; }
    bool isDoomed() const { return isDoomed_; }

    // The life of a component, in order. Everything in a scene is created before anything in it is
    // enabled, and all that is enabled before anything is started.

    /// Once, when its object is first active.
    virtual void onCreate() {}
    virtual void onEnable() {}
    /// Once, before its first frame; never from inside the call that shows its object.
    virtual void onStart() {}
    /// At a fixed rate, several times a frame or not at all.
    virtual void onFixedStep() {}
    virtual void onFrame() {}
    /// After every component's onFrame, routine, tween and animation.
    virtual void onLateFrame() {}
    /// When everything has moved and the picture is about to be made.
    virtual void onBeforeDraw() {}
    virtual void onDisable() {}
    virtual void onDestroy() {}

    // The app as a whole.

    virtual void onAppFocus(bool /*hasFocus*/) {}
    virtual void onAppPause(bool /*isPaused*/) {}
    virtual void onAppQuit() {}

    // Touches. They go to the topmost thing under the pointer that takes hits, or the nearest
    // object above it with a component that takes part in that kind of touch; see PointerEvent.h.

    virtual void onPointerDown(PointerEvent&) {}
    /// Whoever heard the press hears this, wherever the finger is by then.
    virtual void onPointerUp(PointerEvent&) {}
    /// Pressed and let go over the same thing, and nothing dragged.
    virtual void onClick(PointerEvent&) {}
    /// A pressed finger or mouse slides over it. What the finger came down on hears this as soon as
    /// the finger slides off it, and then no click: a tap is one or the other.
    virtual void onPointerEnter(PointerEvent&) {}
    virtual void onPointerExit(PointerEvent&) {}
    /// A mouse that isn't pressed comes or leaves. For looks only: fingers don't hover.
    virtual void onHover(bool /*isOver*/) {}
    virtual void onBeginDrag(PointerEvent&) {}
    virtual void onDrag(PointerEvent&) {}
    virtual void onEndDrag(PointerEvent&) {}
    /// Something dragged was let go here; its onEndDrag follows.
    virtual void onDrop(PointerEvent&) {}
    virtual void onScroll(PointerEvent&) {}

    // Waiting.

    /// Runs the routine to its first wait at once. It ends with this component, and when the
    /// object is switched off.
    RoutineHandle run(Routine routine);
    void stop(RoutineHandle routine);
    void stopRoutines();
    /// Calls one of this component's functions after some seconds of game time, switched off or not:
    /// callLater(&SpellingGameManager::NextChallenge, 2).
    template <class T, class... Parameters>
    void callLater(void (T::*function)(Parameters...), float seconds,
                   std::type_identity_t<Parameters>... arguments) {
        callAfter(seconds, [&self = dynamic_cast<T&>(*this), function, arguments...] {
            (self.*function)(arguments...);
        });
    }
    void cancelCalls();

    /// Which hooks `T` has of its own.
    template <class T>
    static Hooks hooksOf();

protected:
    Component() = default;

private:
    void callAfter(float seconds, std::function<void()> call);

    friend class SceneObject;
    friend class World;

    SceneObject* object_ = nullptr;
    const ClassInfo* class_ = nullptr;
    bool isEnabled_ = true;   // as set
    bool isRunning_ = false;  // enabled on an active object, and told so
    bool isCreated_ = false;
    bool isStarted_ = false;
    bool isDoomed_ = false;
};

namespace detail {
template <class Hook>
constexpr bool isOverridden = true;
template <class... Arguments>
constexpr bool isOverridden<void (Component::*)(Arguments...)> = false;
}  // namespace detail

template <class T>
Hooks Component::hooksOf() {
    using detail::isOverridden;
    return {
        .frame = isOverridden<decltype(&T::onFrame)>,
        .lateFrame = isOverridden<decltype(&T::onLateFrame)>,
        .fixedStep = isOverridden<decltype(&T::onFixedStep)>,
        .beforeDraw = isOverridden<decltype(&T::onBeforeDraw)>,
        .press = isOverridden<decltype(&T::onPointerDown)> || isOverridden<decltype(&T::onPointerUp)>,
        .click = isOverridden<decltype(&T::onClick)>,
        .enter = isOverridden<decltype(&T::onPointerEnter)> || isOverridden<decltype(&T::onPointerExit)>,
        .hover = isOverridden<decltype(&T::onHover)>,
        .drag = isOverridden<decltype(&T::onBeginDrag)> || isOverridden<decltype(&T::onDrag)> ||
                isOverridden<decltype(&T::onEndDrag)>,
        .drop = isOverridden<decltype(&T::onDrop)>,
        .scroll = isOverridden<decltype(&T::onScroll)>,
        .draws = std::is_base_of_v<Drawable, T>,
        .arranges = std::is_base_of_v<Layout, T>,
    };
}

}  // namespace engine

#include "engine/scene/SceneObject.h"

namespace engine {
template <class T>
T* Component::get() const {
    return object_->get<T>();
}
}  // namespace engine
