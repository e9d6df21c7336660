/*
 * Reads a whole file through GLib, zero bytes included, and turns every failure to read into an
 * empty optional.
 */
#include "engine/core/ReadFile.h"

#include <glib.h>

namespace engine {

std::optional<std::string> readFile(const std::filesystem::path& file) {
    char* bytes = nullptr;
    gsize count = 0;
    if (!g_file_get_contents(file.c_str(), &bytes, &count, nullptr)) return std::nullopt;
    std::string content(bytes, count);
    g_free(bytes);
    return content;
}

}  // namespace engine
