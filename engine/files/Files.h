#pragma once

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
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
/// happens meanwhile, the old or the new one is there, whole. What happens to a file happens in the order in
/// which the main thread asks for it: what is done at once waits for writes to that file that are still on
/// their way, and only for those, as a slow disk may take seconds for each.
class Files : public Service<Files> {
public:
    /// Below `appFolder(chosen, bundleId)`.
    Files(const std::filesystem::path& chosen, const std::string& bundleId);
    ~Files() { finishWrites(); }

    /// `chosen`, or where the desktop keeps the data of apps.
    static std::filesystem::path appFolder(const std::filesystem::path& chosen, const std::string& bundleId);

    const std::filesystem::path& folder() const { return folder_; }  // absolute

    /// Also where the system won't tell: what can't be looked at mustn't be taken for free.
    bool exists(const std::string& path) const;
    /// The whole file, or none.
    std::optional<std::string> read(const std::string& path) const;
    /// Makes the folders that it needs.
    Outcome write(const std::string& path, std::string_view content);
    /// The same off the main thread.
    Task<Outcome> writeLater(const std::string& path, std::string content);
    /// Here the content is made off the main thread too. The old file is kept under its name with
    /// `oldEnding` added, where there is one; for a moment it is there under that name only.
    Task<Outcome> writeLater(const std::string& path, std::function<std::string()> makeContent,
                             std::string oldEnding = {});
    void finishWrites() const;
    /// Works as well where there is no such file.
    Outcome remove(const std::string& path);
    /// Takes the place of what has that name.
    Outcome rename(const std::string& path, const std::string& newPath);
    Outcome makeFolder(const std::string& path);
    /// The names in a folder that end so, in alphabetical order.
    std::vector<std::string> list(const std::string& path, const std::string& ending) const;

    /// The same, each with a tab and a mark that tells its content from any other. It waits for no write.
    std::vector<std::string> listStates(const std::string& path, const std::string& ending) const;

    /// Gives a file another name, under which nothing overwrites it, and says why in the log.
    Outcome setAside(const std::string& path, const std::string& reason);
    /// The same with a copy, unless there is one already.
    Outcome copyAside(const std::string& path, const std::string& reason);

private:
    using Path = std::filesystem::path;

    struct Write {
        Path file;
        std::function<void()> work;
    };

    static std::vector<Path> filesIn(const std::optional<Path>& folder, const std::string& ending);
    /// None for a path that leads out.
    std::optional<Path> find(const std::string& path) const;
    /// The same, once it is written as it was asked for before, and what lies below it.
    std::optional<Path> findInTurn(const std::string& path) const;
    void writeQueued();

    Path folder_;
    mutable std::mutex mutex_;  // for the queue; never held while the disk is at work
    mutable std::condition_variable written_;
    std::deque<Write> queue_;  // the first is being written
};

inline Files& files() { return Files::current(); }

}  // namespace engine
