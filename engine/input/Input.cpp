/*
 * Turns the events that were fed in into the state of pointers and keys for one frame.
 * beginFrame() clears what held for the last frame, drops ignored events and takes the waiting
 * ones in order until one doesn't fit. That one and all behind it wait for the next frame, so
 * events keep their order. The first pointer is the mouse, which is there from the beginning and
 * isn't removed.
 */
#include "engine/input/Input.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "engine/device/Device.h"

namespace engine {

// Adds the pointer if it is new. That may move the others in memory, so a reference from an
// earlier call doesn't outlast it.
Pointer& Input::pointer(int id) {
    for (Pointer& known : pointers_)
        if (known.id == id) return known;
    pointers_.push_back({id});
    return pointers_.back();
}

void Input::beginFrame() {
    // A finger stays for the frame in which it went up, so that `wentUp` can be seen, and goes at
    // the start of the next.
    std::erase_if(pointers_, [](const Pointer& p) { return p.id != 0 && !p.isDown; });
    for (Pointer& p : pointers_) {
        p.wentDown = p.wentUp = p.wasCancelled = p.isActive = false;
        p.movement = Vec2(0);
        p.way.clear();
    }
    events_.clear();
    // Done before anything is taken, so an ignored press leaves no trace in the pointers.
    // isIgnored() remembers presses and has to see the events in their order.
    std::erase_if(waiting_, [this](const InputEvent& event) { return isIgnored(event); });
    // A press, a move and a release fed together need two frames: the first takes press and move,
    // the second the release.
    std::size_t taken = 0;
    while (taken < waiting_.size() && fits(waiting_[taken])) take(waiting_[taken++]);
    events_.assign(std::make_move_iterator(waiting_.begin()),
                   std::make_move_iterator(waiting_.begin() + std::ptrdiff_t(taken)));
    waiting_.erase(waiting_.begin(), waiting_.begin() + std::ptrdiff_t(taken));
}

/// With a press goes all that its pointer does until it is released.
bool Input::isIgnored(const InputEvent& event) {
    if (auto* press = std::get_if<PointerPressed>(&event)) {
        // After ignoreUntilSeen() in frame 10, presses are dropped up to frame 11 and count from
        // 12 on.
        if (Time::frame > unseenUntil_) return false;
        ignored_.push_back(press->pointer);
        return true;
    }
    if (auto* motion = std::get_if<PointerMoved>(&event)) return contains(ignored_, motion->pointer);
    if (auto* release = std::get_if<PointerReleased>(&event))
        return std::erase(ignored_, release->pointer) > 0;
    if (std::holds_alternative<AllReleased>(event)) ignored_.clear();
    return false;
}

bool Input::fits(const InputEvent& event) const {
    // Stands for pointers not known yet, which have not changed in this frame. Unlike pointer(),
    // this adds none.
    static const Pointer none;
    auto known = [&](int id) -> const Pointer& {
        auto found = std::find_if(pointers_.begin(), pointers_.end(), [&](auto& p) { return p.id == id; });
        return found == pointers_.end() ? none : *found;
    };
    auto changed = [&](int id) { return known(id).wentDown || known(id).wentUp; };
    if (auto* press = std::get_if<PointerPressed>(&event)) return !changed(press->pointer);
    if (auto* release = std::get_if<PointerReleased>(&event)) return !changed(release->pointer);
    if (auto* motion = std::get_if<PointerMoved>(&event)) return !known(motion->pointer).wentUp;
    if (std::holds_alternative<AllReleased>(event))
        return std::none_of(pointers_.begin(), pointers_.end(), [](auto& p) { return p.wentDown; });
    return true;
}

void Input::take(const InputEvent& event) {
    auto move = [](Pointer& p, Vec2 to) {
        constexpr float trembling = 0.3f;  // centimetres
        p.movement += to - p.position;
        if (to != p.position) p.way.push_back(to);
        p.position = to;
        // Measured from where the pointer last counted as active, not from the last event, so a
        // slow drag adds up. At 50 pixels a centimetre the limit is 15: two steps of 10 pass it at
        // the second.
        if (!p.isDown || glm::distance(to, p.restsAt) < trembling * device().pixelsPerCentimetre()) return;
        p.restsAt = to;
        p.isActive = true;
    };
    if (auto* press = std::get_if<PointerPressed>(&event)) {
        Pointer& p = pointer(press->pointer);
        // Set directly and not through move(), since the way from the last place to the press is
        // no movement.
        p.position = p.pressPosition = p.restsAt = press->position;
        p.way.clear();
        latestPressAt_ = p.pressedAt = press->at;
        p.isDown = p.wentDown = p.isActive = true;
        p.isFinger = press->isFinger;
        if (press->isFinger) pointers_.front().isHovering = false;  // the mouse lies where it was left
    } else if (auto* motion = std::get_if<PointerMoved>(&event)) {
        Pointer& p = pointer(motion->pointer);
        move(p, motion->position);
        if (!p.isDown) p.isHovering = true;
    } else if (auto* release = std::get_if<PointerReleased>(&event)) {
        Pointer& p = pointer(release->pointer);
        // Before `isDown` is cleared, so that the last stretch of a drag can still make the
        // pointer active.
        move(p, release->position);
        // A release of a pointer that is already up, as after AllReleased, doesn't count as going
        // up.
        p.wentUp = p.isDown;
        p.wasCancelled = release->isCancelled;
        p.isDown = false;
    } else if (auto* pressed = std::get_if<KeyPressed>(&event)) {
        // A held key sends repeated presses but is listed once.
        if (!isKeyDown(pressed->stroke.key)) keysDown_.push_back(pressed->stroke.key);
        latestPressAt_ = Time::realNow;
    } else if (auto* released = std::get_if<KeyReleased>(&event)) {
        std::erase(keysDown_, released->key);
    } else if (std::holds_alternative<AllReleased>(event)) {
        releaseAll();
    }
}

void Input::releaseAll() {
    for (Pointer& p : pointers_) {
        // Whatever was still held goes up as cancelled, so it doesn't pass for a tap.
        p.wentUp = p.wasCancelled = p.isDown;
        p.isDown = p.isHovering = false;
    }
    keysDown_.clear();
}

int Input::touchCount() const {
    return int(std::count_if(pointers_.begin(), pointers_.end(), [](auto& p) { return p.isDown; }));
}

bool Input::isTouching() const { return std::ranges::any_of(pointers_, &Pointer::isActive); }

bool Input::isKeyDown(const std::string& key) const { return contains(keysDown_, key); }

bool Input::isKeyDownBeside(const std::string& key) const {
    return std::any_of(keysDown_.begin(), keysDown_.end(), [&](auto& down) { return down != key; });
}

bool Input::wasKeyPressed(const std::string& key) const {
    // Looks at this frame's events, so a key that was pressed and released within the frame still
    // counts, though isKeyDown() already says no.
    return std::any_of(events_.begin(), events_.end(), [&](const InputEvent& event) {
        auto* pressed = std::get_if<KeyPressed>(&event);
        return pressed && pressed->stroke.key == key && !pressed->stroke.isRepeat;
    });
}

}  // namespace engine
