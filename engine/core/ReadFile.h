#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace engine {

/// The whole content of a file; none where it can't be read.
std::optional<std::string> readFile(const std::filesystem::path& file);

}  // namespace engine
