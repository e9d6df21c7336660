/*
 * Makes a folder with a unique name among the system's temporary files and removes it with all its
 * content at the end.
 */
#pragma once

#include <cstdlib>
#include <filesystem>

/// A folder that goes with this.
struct TemporaryFolder {
    TemporaryFolder() {
        std::string name = std::filesystem::temp_directory_path() / "kelvaro-XXXXXX";
        // Writes the unique letters over the X's in `name` itself.
        path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::filesystem::path path;
};
