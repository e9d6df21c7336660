#pragma once

#include <string>

/// Reads the bytes as all that the app reads from files and from others, and works with what came of it as
/// the app would. Throws where something that was read doesn't survive being written and read again.
/// Needs `saves()`.
void readAnything(const std::string& bytes);
