#pragma once

#include <string>

/// Plays a music course from the start screen to its diploma by taps alone, each level to three stars; a
/// line on each goes to the output. Throws a `Play::Refused` where the way ends.
void playCourse(const std::string& id);
