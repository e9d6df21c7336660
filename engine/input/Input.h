#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Service.h"
#include "engine/core/Time.h"

namespace engine {

/// Keys by their name as the desktop gives it: "a", "return", "backspace", "left", "escape" …
struct KeyStroke {
    std::string key;
    bool shift = false, control = false, alt = false;
    bool isRepeat = false;
};

// What comes from outside: from the window, or from a test that plays a person. Screen points are
// in pixels from the lower left corner.

struct PointerPressed {
    int pointer;  // 0 is the mouse, or a pen
    Vec2 position;
    bool isFinger = false;
    double at = Time::realNow;
};
struct PointerMoved {
    int pointer;
    Vec2 position;
};
struct PointerReleased {
    int pointer;
    Vec2 position;
    bool isCancelled = false;  // the system took the finger away; nothing was tapped
};
struct WheelTurned {
    Vec2 position;
    Vec2 steps;
};
struct KeyPressed {
    KeyStroke stroke;
};
struct KeyReleased {
    std::string key;
};
struct TextTyped {
    std::string text;  // UTF-8
};
/// Text that an input method still composes; empty when it has ended.
struct TextComposed {
    std::string text;
    int cursor = 0;  // in characters
};
/// The window lost the keyboard, and whatever was held is no longer.
struct AllReleased {};

using InputEvent = std::variant<PointerPressed, PointerMoved, PointerReleased, WheelTurned, KeyPressed,
                                KeyReleased, TextTyped, TextComposed, AllReleased>;

/// A mouse or a finger in this frame.
struct Pointer {
    int id = 0;
    Vec2 position{0};
    Vec2 movement{0};       // since the frame before
    std::vector<Vec2> way;  // through these to `position`, which is the last of them
    Vec2 pressPosition{0};
    double pressedAt = 0;  // by `Time::realNow`; a slow computer comes to it later
    bool isDown = false;
    bool wentDown = false, wentUp = false;
    bool wasCancelled = false;  // went up, but not by the person's will
    bool isFinger = false;
    bool isHovering = false;  // a mouse that moves without being pressed; fingers never do
    Vec2 restsAt{0};
    bool isActive = false;  // came down or moved on in this frame
};

/// What the person did since the frame before. A press and its release are never in one frame, so
/// that nobody misses a quick tap; nor are a release and where the mouse goes then, so that what is let go
/// counts where that was done.
class Input : public Service<Input> {
public:
    /// To be handled in the next frame, in this order.
    void feed(InputEvent event) { waiting_.push_back(std::move(event)); }

    /// Takes what has been fed for this frame.
    void beginFrame();

    /// This frame shows something new: a press made before that could be seen was meant for what was there.
    void ignoreUntilSeen() { unseenUntil_ = Time::frame + 1; }
    /// Whether a press that is made now counts.
    bool isSeen() const { return Time::frame >= unseenUntil_; }

    const std::vector<InputEvent>& events() const { return events_; }
    const std::vector<Pointer>& pointers() const { return pointers_; }
    /// The mouse, or a pen.
    const Pointer& primary() const { return pointers_.front(); }
    int touchCount() const;
    /// Whether somebody does something with a finger now. A thumb that rests on the screen, since it holds
    /// the tablet, only trembles.
    bool isTouching() const;
    /// By `Time::realNow`. On a slow computer presses wait for a frame of their own, so what makes a double
    /// click is when they were made.
    double latestPressAt() const { return latestPressAt_; }
    /// Whether the latest press was made within so many seconds of an earlier one. Only their frames are
    /// known, and on a slow computer those may lie further apart than the presses.
    bool isWithin(double seconds, double earlierPressAt) const {
        return latestPressAt_ - earlierPressAt - Time::realDelta < seconds;
    }
    bool isKeyDown(const std::string& key) const;
    /// Any other one.
    bool isKeyDownBeside(const std::string& key) const;
    bool wasKeyPressed(const std::string& key) const;

private:
    void releaseAll();
    Pointer& pointer(int id);
    bool isIgnored(const InputEvent& event);
    bool fits(const InputEvent& event) const;
    void take(const InputEvent& event);

    std::vector<InputEvent> waiting_, events_;
    std::vector<Pointer> pointers_{1};
    std::vector<std::string> keysDown_;
    std::vector<int> ignored_;  // pointers, until they are released
    double latestPressAt_ = 0;
    long unseenUntil_ = 0;  // frame number
};

inline Input& input() { return Input::current(); }

}  // namespace engine
