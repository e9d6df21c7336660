#pragma once

#include <string>

#include "engine/core/Type.h"

/// What the child at a `RunningApp` makes beside the records. Each thing is a number, at a place of its kind:
/// "painting 1", "recording 3", "picture 2", "tune 1".
class Workbench {
public:
    static void make(const std::string& place, int number);
    /// All that whoever is playing finds, by place.
    static engine::Json made();
    /// Whether anything of theirs is on the device.
    static bool hasThingsOf(const std::string& maker);
};
