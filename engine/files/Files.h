#pragma once

#include <condition_variable>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Outcome.h"
#include "engine/core/Service.h"
#include "engine/tasks/Tasks.h"

namespace engine {

/// What the app keeps, in a folder named "files". Paths are below it ("Beats/first.json") or whole;
/// none may lead out of the folder around it, which belongs to the app.
///
/// A file is written aside and takes the old one's place only once it is on the disk. Whatever
/// happens meanwhile, the old or the new one is there, whole.
class Files : public Service<Files> {
public:
    /// Below `appFolder`; where that is empty, where the desktop keeps the data of apps.
    Files(std::filesystem::path appFolder, const std::string& bundleId);
    /// Waits for what is still being written.
    ~Files();

    const std::filesystem::path& folder() const { return folder_; }

    bool exists(const std::string& path) const;
    /// The whole file, or none.
    std::optional<std::string> read(const std::string& path) const;
    /// Makes the folders that it needs.
    Outcome write(const std::string& path, std::string_view content);
    /// The same off the main thread. Of two writes to one file, the one asked for last stays.
    Task<Outcome> writeLater(const std::string& path, std::string content);
    /// Works as well where there is no such file.
    Outcome remove(const std::string& path);
    Outcome makeFolder(const std::string& path);
    /// The names in a folder that end so, in alphabetical order.
    std::vector<std::string> list(const std::string& path, const std::string& ending) const;

    /// Keeps a file that can't be understood under another name, where nothing overwrites it, and
    /// says so in the log.
    void setAside(const std::string& path, const std::string& reason);

private:
    using Path = std::filesystem::path;

    /// None for a path that leads out.
    std::optional<Path> find(const std::string& path) const;
    long takeTurn();
    Outcome write(const Path& file, std::string_view content, long turn);

    Path folder_;
    std::mutex mutex_;  // one change at a time
    std::condition_variable written_;
    std::map<Path, long> lastTurns_;  // of the latest change to each file
    long turn_ = 0;
    int waiting_ = 0;  // writes asked for and not done
};

inline Files& files() { return Files::current(); }

}  // namespace engine
