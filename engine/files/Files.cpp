#include "engine/files/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <glib.h>
#include <unistd.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"

namespace engine {

namespace {

using Path = std::filesystem::path;

constexpr const char* asideEnding = ".new";

Outcome failure(const Path& file, int error) {
    return {fmt::format("{}: {}", file.string(), std::generic_category().message(error))};
}

Outcome result(const Path& file, const std::error_code& error) {
    return error ? failure(file, error.value()) : Outcome();
}

/// Writes all of it and waits until the disk has it. Gives 0 or the system's error.
int writeAndSync(const Path& file, std::string_view content) {
    const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (handle < 0) return errno;
    int error = 0;
    while (!content.empty() && error == 0) {
        const ssize_t count = ::write(handle, content.data(), content.size());
        if (count >= 0)
            content.remove_prefix(std::size_t(count));
        else if (errno != EINTR)
            error = errno;
    }
    if (error == 0 && fsync(handle) != 0) error = errno;
    if (close(handle) != 0 && error == 0) error = errno;
    return error;
}

/// A new name in a folder is safe only when the folder is on the disk too.
void syncFolder(const Path& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

}  // namespace

Files::Files(Path appFolder, const std::string& bundleId) {
    if (appFolder.empty()) appFolder = Path(g_get_user_data_dir()) / bundleId;
    folder_ = std::filesystem::absolute(appFolder / "files").lexically_normal();
    if (auto made = makeFolder(""); !made) logError("Nothing can be kept: {0}", made.error);
}

Files::~Files() {
    std::unique_lock lock(mutex_);
    written_.wait(lock, [this] { return waiting_ == 0; });
}

std::optional<Path> Files::find(const std::string& path) const {
    const Path full = (folder_ / path).lexically_normal();
    const Path own = folder_.parent_path();
    const bool leadsOut = std::mismatch(own.begin(), own.end(), full.begin(), full.end()).first != own.end();
    if (leadsOut || path.find('\0') != path.npos) {
        logError("{0} is no path for a file of this app", path);
        return std::nullopt;
    }
    return full;
}

bool Files::exists(const std::string& path) const {
    std::error_code error;
    const auto file = find(path);
    return file && std::filesystem::exists(*file, error);
}

std::optional<std::string> Files::read(const std::string& path) const {
    const auto file = find(path);
    std::error_code error;
    if (!file || !std::filesystem::is_regular_file(*file, error)) return std::nullopt;
    auto content = readFile(*file);
    if (!content) logError("{0} can't be read", path);
    return content;
}

long Files::takeTurn() {
    std::lock_guard lock(mutex_);
    return ++turn_;
}

Outcome Files::write(const std::string& path, std::string_view content) {
    const auto file = find(path);
    return file ? write(*file, content, takeTurn()) : Outcome{path + ": no path for a file of this app"};
}

Task<Outcome> Files::writeLater(const std::string& path, std::string content) {
    const auto file = find(path);
    if (!file) return Task<Outcome>::of({path + ": no path for a file of this app"});
    const long turn = takeTurn();
    {
        std::lock_guard lock(mutex_);
        ++waiting_;
    }
    return inBackground([this, file = *file, content = std::move(content), turn] {
        Outcome outcome = write(file, content, turn);
        std::lock_guard lock(mutex_);
        --waiting_;
        written_.notify_all();
        return outcome;
    });
}

Outcome Files::write(const Path& file, std::string_view content, long turn) {
    std::lock_guard lock(mutex_);
    long& last = lastTurns_[file];
    if (last > turn) return {};  // something newer is there already
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    if (error) return result(file, error);
    const Path aside = file.string() + asideEnding;
    if (const int failed = writeAndSync(aside, content)) {
        std::filesystem::remove(aside, error);
        return failure(file, failed);
    }
    std::filesystem::rename(aside, file, error);
    if (error) {
        const Outcome outcome = result(file, error);
        std::filesystem::remove(aside, error);
        return outcome;
    }
    syncFolder(file.parent_path());
    last = turn;
    return {};
}

Outcome Files::remove(const std::string& path) {
    const auto file = find(path);
    if (!file) return {path + ": no path for a file of this app"};
    std::lock_guard lock(mutex_);
    std::error_code error;
    std::filesystem::remove(*file, error);
    if (!error) lastTurns_[*file] = ++turn_;
    return result(*file, error);
}

Outcome Files::makeFolder(const std::string& path) {
    const auto made = find(path);
    if (!made) return {path + ": no path for a folder of this app"};
    std::error_code error;
    std::filesystem::create_directories(*made, error);
    return result(*made, error);
}

std::vector<std::string> Files::list(const std::string& path, const std::string& ending) const {
    std::vector<std::string> names;
    const auto listed = find(path);
    std::error_code error;
    if (!listed || !std::filesystem::is_directory(*listed, error)) return names;
    for (auto& entry : std::filesystem::directory_iterator(*listed, error))
        if (std::string name = entry.path().filename();
            name.ends_with(ending) && !name.ends_with(asideEnding))
            names.push_back(std::move(name));
    std::sort(names.begin(), names.end());
    return names;
}

void Files::setAside(const std::string& path, const std::string& reason) {
    const auto file = find(path);
    if (!file) return;
    std::error_code error;
    Path kept;
    for (int number = 1; kept.empty() || std::filesystem::exists(kept, error); ++number)
        kept = fmt::format("{}.damaged{}", file->string(), number);
    std::filesystem::rename(*file, kept, error);
    logError("{0} can't be understood ({1}); {2}", path, reason,
             error ? "it can't be moved either" : "it is kept as " + kept.filename().string());
}

}  // namespace engine
