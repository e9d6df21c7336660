#pragma once

#include <string>

/// Reads the bytes as a player's record and as a device's index, and works with what came of it as
/// the app would. Throws where something that was read doesn't survive being written and read again.
/// Needs `saves()`.
void readAnything(const std::string& bytes);
