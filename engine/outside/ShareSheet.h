#pragma once

#include <string>

namespace engine {

/// The door through which one of `files()` is handed to a person. A desktop shows the folder in which it
/// lies. False where there is no such file, or nothing that could show it.
bool shareFile(const std::string& path);

}  // namespace engine
