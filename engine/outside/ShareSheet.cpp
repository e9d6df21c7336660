/*
 * Shows a file by opening its folder as a file URI, once it is sure that the file exists.
 */
#include "engine/outside/ShareSheet.h"

#include <glib.h>

#include "engine/device/Device.h"
#include "engine/files/Files.h"

namespace engine {

bool shareFile(const std::string& path) {
    if (!files().exists(path)) return false;
    const auto folder = (files().folder() / path).parent_path();
    g_autofree char* url = g_filename_to_uri(folder.c_str(), nullptr, nullptr);
    return url && device().openUrl(url);
}

}  // namespace engine
