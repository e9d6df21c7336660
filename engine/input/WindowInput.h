#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct SDL_Keysym;
union SDL_Event;
struct SDL_Window;

namespace engine {

/// In small letters: "a", "return", "left". Where the keys bear other letters than Latin ones, they go by the
/// latter: else control and C would copy nothing there.
std::string keyName(const SDL_Keysym& key);

/// Passes on to `input()` what the person does in the window. A finger is never a mouse as well.
class WindowInput {
public:
    explicit WindowInput(SDL_Window* window);

    void take(const SDL_Event& event);

private:
    int addFinger(std::int64_t finger);
    /// None of ours: -1, as after the window has lost the focus.
    int pointerOf(std::int64_t finger) const;

    SDL_Window* window_;
    std::vector<std::int64_t> fingers_{-1};  // by pointer number; -1 where there is none, as for the mouse
    bool isMouseDown_ = false;
};

}  // namespace engine
