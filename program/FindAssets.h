#pragma once

#include <filesystem>
#include <stdexcept>

/// The folder lies beside the program or above it.
inline std::filesystem::path findAssets() {
    auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    while (!std::filesystem::is_directory(folder / "assets/scenes")) {
        if (folder == folder.root_path()) throw std::runtime_error("its folder \"assets\" is missing");
        folder = folder.parent_path();
    }
    return folder / "assets";
}
