#pragma once

#include <filesystem>
#include <stdexcept>

/// Above the program in the project's folder; installed, in the `share` beside its `bin`.
inline std::filesystem::path findAssets() {
    auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    for (; folder != folder.root_path(); folder = folder.parent_path())
        for (const char* place : {"assets", "share/kelvaro/assets"})
            if (std::filesystem::is_directory(folder / place / "scenes")) return folder / place;
    throw std::runtime_error("its folder \"assets\" is missing");
}
