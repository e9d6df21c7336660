/*
 * Translates SDL events into the engine's own input events, with places in screen pixels, y up.
 * The mouse is pointer 0; a finger gets a small number when it comes down, kept in fingers_ until
 * it is lifted. Losing the window's focus forgets all that is held and tells input() that
 * everything is released, so what comes later from those fingers finds no pointer and is dropped.
 */
#include "engine/input/WindowInput.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"

namespace engine {

namespace {

constexpr std::int64_t noFinger = -1;

/// From window units, y down, to pixels, y up.
Vec2 screenPoint(SDL_Window* window, float x, float y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    // In a window of 800 by 600, the mouse at (200, 150) becomes (0.25, 0.75).
    return graphics().toScreen({x / float(width), 1 - y / float(height)});
}

KeyStroke strokeOf(const SDL_KeyboardEvent& key) {
    const auto held = key.keysym.mod;
    return {keyName(key.keysym), (held & KMOD_SHIFT) != 0, (held & KMOD_CTRL) != 0, (held & KMOD_ALT) != 0,
            key.repeat != 0};
}

}  // namespace

std::string keyName(const SDL_Keysym& key) {
    if (key.sym == SDLK_KP_ENTER) return "return";
    // Codes above 0xff without the mask are letters such as the Cyrillic one at 0x441: they take
    // the name of their place on a US keyboard, here "c". Arrows have the mask and keep their own
    // names.
    const bool isOtherLetter = key.sym > 0xff && !(key.sym & SDLK_SCANCODE_MASK);
    std::string name = isOtherLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name;
}

WindowInput::WindowInput(SDL_Window* window) : window_(window) {
    // Otherwise SDL makes mouse events out of touches as well, and a finger would press pointer 0
    // too.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // The press that brings the window to the front counts, as a finger's does.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
}

/// The lowest number that is free; 0 is the mouse's, or a pen's, which paints beside a resting thumb.
int WindowInput::addFinger(std::int64_t finger) {
    // With {-1, 7, -1, 9} a new finger gets 2. The mouse's slot is always -1, so the search has to
    // start behind it.
    auto place = std::find(fingers_.begin() + 1, fingers_.end(), noFinger);
    // With none free the list grows at its end; insert may move the storage, so its result
    // replaces the old place.
    if (place == fingers_.end()) place = fingers_.insert(place, noFinger);
    *place = finger;
    return int(place - fingers_.begin());
}

int WindowInput::pointerOf(std::int64_t finger) const {
    auto place = std::find(fingers_.begin(), fingers_.end(), finger);
    return place == fingers_.end() ? -1 : int(place - fingers_.begin());
}

void WindowInput::take(const SDL_Event& event) {
    Input& input = engine::input();
    auto at = [&](float x, float y) { return screenPoint(window_, x, y); };
    // SDL gives finger places as fractions of the window already, so its size isn't needed; only y
    // is turned over.
    auto fingerPlace = [&] { return graphics().toScreen({event.tfinger.x, 1 - event.tfinger.y}); };

    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            isMouseDown_ = true;
            input.feed(PointerPressed{0, at(float(event.button.x), float(event.button.y))});
            break;
        case SDL_MOUSEMOTION:
            input.feed(PointerMoved{0, at(float(event.motion.x), float(event.motion.y))});
            break;
        case SDL_MOUSEBUTTONUP:
            // A release whose press was forgotten on losing the focus is dropped here, as
            // AllReleased has ended it.
            if (event.button.button != SDL_BUTTON_LEFT || !std::exchange(isMouseDown_, false)) break;
            input.feed(PointerReleased{0, at(float(event.button.x), float(event.button.y))});
            break;
        case SDL_MOUSEWHEEL: {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            input.feed(WheelTurned{at(float(x), float(y)), {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        }
        case SDL_FINGERDOWN:
            input.feed(PointerPressed{addFinger(event.tfinger.fingerId), fingerPlace(), /*isFinger=*/true});
            break;
        case SDL_FINGERMOTION:
            if (const int pointer = pointerOf(event.tfinger.fingerId); pointer >= 0)
                input.feed(PointerMoved{pointer, fingerPlace()});
            break;
        case SDL_FINGERUP:
            if (const int pointer = pointerOf(event.tfinger.fingerId); pointer >= 0) {
                input.feed(PointerReleased{pointer, fingerPlace()});
                // The slot is emptied, not removed, so that the other fingers keep their numbers.
                fingers_[std::size_t(pointer)] = noFinger;
            }
            break;
        case SDL_KEYDOWN:
            input.feed(KeyPressed{strokeOf(event.key)});
            break;
        case SDL_KEYUP:
            input.feed(KeyReleased{keyName(event.key.keysym)});
            break;
        case SDL_TEXTINPUT:
            input.feed(TextTyped{event.text.text});
            break;
        case SDL_TEXTEDITING:
            input.feed(TextComposed{event.edit.text, event.edit.start});
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) break;
            isMouseDown_ = false;
            std::fill(fingers_.begin(), fingers_.end(), noFinger);
            input.feed(AllReleased{});
            break;
        default:
            break;
    }
}

}  // namespace engine
