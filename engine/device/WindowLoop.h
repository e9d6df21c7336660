#pragma once

namespace engine {

class Engine;
class OnlyCopy;

/// Steps the engine in real time until its window is closed. While another window has the focus, game and
/// sound stand still. F11 switches full screen on and off; control and Q ends the app.
void runInWindow(Engine& engine, OnlyCopy& onlyCopy);

}  // namespace engine
