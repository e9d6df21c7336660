#pragma once

#include "engine/core/DateTime.h"

namespace engine {

/// The time of the present frame. The loop hands it in; nobody else asks a clock, so a run can be
/// repeated, and can go faster than real time.
struct Time {
    static inline double now = 0;      // seconds of game time, which `scale` slows or stops
    static inline float delta = 0;     // game time since the frame before
    static inline float scale = 1;     // 0 pauses the game
    static inline double realNow = 0;  // seconds since the start, never slowed
    static inline float realDelta = 0;
    static inline long frame = 0;
    static inline DateTime date;  // of the day, in UTC
    static inline double fixedNow = 0;  // game time of the latest fixed step
    static inline float fixedDelta = 1 / 60.f;
};

}  // namespace engine
