#pragma once

#include <string>

namespace engine {

class Engine;
class OnlyCopy;

/// Steps the engine in real time until its window is closed. While another window has the focus, game and
/// sound stand still. F11 switches full screen on and off; control and Q ends the app.
/// `icon` is a picture among the assets.
void runInWindow(Engine& engine, OnlyCopy& onlyCopy, const std::string& icon);

}  // namespace engine
