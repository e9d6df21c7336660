#pragma once

#include <string>

namespace engine {

class Engine;
class OnlyCopy;

/// Before the engine starts: the name under which desktops list its sound and say what keeps the screen
/// awake.
void introduceToDesktop(const std::string& title);

/// A message from a program that can't show a window of its own. Nothing where there is no screen.
void showOnScreen(const std::string& title, const std::string& text);

/// Steps the engine in real time until its window is closed. While another window has the focus, game and
/// sound stand still. F11 switches full screen on and off; control and Q ends the app.
/// `icon` is a picture among the assets.
void runInWindow(Engine& engine, OnlyCopy& onlyCopy, const std::string& icon);

}  // namespace engine
