#pragma once

#include <functional>

#include "tests/play.h"

struct FrameTimes {
    double processor, whole;  // milliseconds: without drawing, and until the picture is there
};

/// Of what is on the screen, over two seconds, after two in which it settles.
FrameTimes measureFrames(Play& play, const std::function<void()>& eachFrame = {});
/// By the clock on the wall, with frames that take their time as in a window.
double secondsFrom(Play& play, const std::function<void()>& act, const std::function<bool()>& isThere);
/// The screens of the reading road, and the waits between them.
void measureScreens();
