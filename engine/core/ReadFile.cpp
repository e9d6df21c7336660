#include "engine/core/ReadFile.h"

#include <fstream>

namespace engine {

std::optional<std::string> readFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::string content(std::istreambuf_iterator<char>(stream), {});
    if (stream.bad() || !stream.is_open()) return std::nullopt;
    return content;
}

}  // namespace engine
